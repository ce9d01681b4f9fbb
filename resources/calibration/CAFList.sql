-- The list of calibration modules that an installation starts with.
CREATE TABLE Metadata (Key TEXT PRIMARY KEY, Value TEXT NOT NULL);
CREATE TABLE Maker (Id INTEGER PRIMARY KEY, Name TEXT NOT NULL UNIQUE);
CREATE TABLE Body (Id INTEGER PRIMARY KEY, MakerId INTEGER NOT NULL REFERENCES Maker, Name TEXT NOT NULL);
CREATE TABLE body_aliases (BodyId INTEGER NOT NULL REFERENCES Body, Alias TEXT NOT NULL);
CREATE TABLE Module (Id TEXT PRIMARY KEY, BodyId INTEGER NOT NULL REFERENCES Body, Lens TEXT NOT NULL);

INSERT INTO Metadata VALUES ('Version', '1');
INSERT INTO Maker VALUES (1, 'Juv Labs');
INSERT INTO Body VALUES (1, 1, 'Test Camera One'), (2, 1, 'Test Camera Two');
INSERT INTO body_aliases VALUES (1, 'TC1'), (2, 'TC2');
INSERT INTO Module VALUES ('module_0001', 1, '24mm F2.8'), ('module_0002', 2, '16-35mm F4');

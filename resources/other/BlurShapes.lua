-- What a point of light becomes where the miniature effect blurs the picture.
--
--   Blades    edges of the iris; 0 is round
--   Softness  0 is an even disc, 1 fades like a Gaussian
--   Rim       how much brighter the edge is than the middle
BlurShapes = {
    Circular_soft = { Blades = 0, Softness = 1.0, Rim = 0.0 },
    Circular_medium = { Blades = 0, Softness = 0.0, Rim = 0.0 },
    Circular_sharp = { Blades = 0, Softness = 0.0, Rim = 1.5 },
    ["6_Blades"] = { Blades = 6, Softness = 0.0, Rim = 0.3 },
    ["8_Blades"] = { Blades = 8, Softness = 0.0, Rim = 0.3 },
    ["9_Blades"] = { Blades = 9, Softness = 0.0, Rim = 0.3 },
}

#pragma once

class IProcessEngine;

// The horizon correction as set in the engine, for tools that depend on how the picture is turned.

bool isHorizonOn(const IProcessEngine &engine);
bool isHorizonAutomatic(const IProcessEngine &engine);
/// The degrees by which it turns the stored picture clockwise; 0 while it is off.
double horizonAngle(IProcessEngine &engine);

/*
 * Holds the numbers of the race model as read-only doubles, each looked up by name in one JSON
 * object while the instance is made. The field initializers hand the constructor's element to Read
 * and don't keep it, so the instance outlives the JSON document. RaceCatalogue builds it from its
 * constants section, and RaceRecorder passes it on to Race.Run, which gives the same instance to
 * each machine's run. A new number needs both a field here and an entry in the catalogue.
 */
using System.Text.Json;

namespace Tavrin.Racing;

/// <summary>The numbers of the race model, by the names they have in the catalogue.</summary>
public sealed class RaceConstants(JsonElement constants)
{
    /// <summary>
    /// The fields are readonly because one instance serves all races run from the same catalogue: a
    /// change during one race would alter the others.
    /// </summary>
    public readonly double G = Read(constants, "g");
    public readonly double Air = Read(constants, "air");
    public readonly double DownDrag = Read(constants, "downDrag");
    public readonly double CgBase = Read(constants, "cgBase");
    public readonly double CgTyre = Read(constants, "cgTyre");
    public readonly double LatShare = Read(constants, "latShare");
    public readonly double Scrub = Read(constants, "scrub");
    public readonly double Tip = Read(constants, "tip");
    public readonly double GripHold = Read(constants, "gripHold");
    public readonly double Cof = Read(constants, "cof");
    public readonly double AngleSupport = Read(constants, "angleSupport");
    public readonly double AngleDrag = Read(constants, "angleDrag");
    public readonly double StabCorner = Read(constants, "stabCorner");
    public readonly double ChgLoad = Read(constants, "chgLoad");
    public readonly double StabChg = Read(constants, "stabChg");
    public readonly double ChgMass = Read(constants, "chgMass");
    public readonly double HazNoise = Read(constants, "hazNoise");
    public readonly double FormNoise = Read(constants, "formNoise");
    public readonly double LapNoise = Read(constants, "lapNoise");
    public readonly double FlightNoise = Read(constants, "flightNoise");
    public readonly double Overshoot = Read(constants, "overshoot");
    public readonly double MinFlight = Read(constants, "minFlight");
    public readonly double Crest = Read(constants, "crest");
    public readonly double LandMass = Read(constants, "landMass");
    public readonly double LandCor = Read(constants, "landCor");
    public readonly double LandKeep = Read(constants, "landKeep");
    public readonly double LandLoss = Read(constants, "landLoss");
    public readonly double BounceAt = Read(constants, "bounceAt");
    public readonly double BounceLoss = Read(constants, "bounceLoss");
    public readonly double TipAt = Read(constants, "tipAt");
    public readonly double TipLoss = Read(constants, "tipLoss");
    public readonly double Sag = Read(constants, "sag");
    public readonly double Idle = Read(constants, "idle");
    public readonly double Heat = Read(constants, "heat");
    public readonly double DmgCorner = Read(constants, "dmgCorner");
    public readonly double DmgLand = Read(constants, "dmgLand");
    public readonly double DmgRoll = Read(constants, "dmgRoll");
    public readonly double DmgWeak = Read(constants, "dmgWeak");
    public readonly double DmgSlow = Read(constants, "dmgSlow");
    public readonly double DmgFrom = Read(constants, "dmgFrom");

    public readonly double RollFrom = Read(constants, "rollFrom");
    public readonly double RollLand = Read(constants, "rollLand");

    public readonly double ShortPace = Read(constants, "shortPace");
    public readonly double ShortImpact = Read(constants, "shortImpact");
    public readonly double ShortLoss = Read(constants, "shortLoss");

    /// <summary>
    /// An entry is an array whose first element is the number, so [0.5, 1, 2] would read as 0.5 and
    /// the rest is ignored here. A bare number, an empty array or a text in first place throws, and
    /// that stops the whole catalogue from loading.
    /// </summary>
    private static double Read(JsonElement constants, string name) => constants.Get(name)[0].GetDouble();
}

namespace Tavrin.Client.Race;

/// <summary>Corrects a part's model once the whole machine stands. Finds the machine only by looking upwards, so it works on any
/// copy.</summary>
public abstract class PartsSettingAdjuster : Component
{
    public abstract void Execute();

    protected ChassisPartsController? FindChassis() => GetComponentInParent<ChassisPartsController>(includeInactive: true);
}

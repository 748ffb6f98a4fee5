namespace Tavrin.Client.Race;

/// <summary>One shot by itself, with the race at a pace of its own: of a film, or under the result.</summary>
internal sealed class ShotCamera(RaceManager manager, RailController rail, Shot shot, float pace) : BaseEventCamera
{
    private readonly SoftTurn m_turn = new();
    private float m_since;

    /// <summary>Rivals aren't drawn into the picture.</summary>
    public bool IsAlone { get; init; }

    /// <summary>Under the result: the own machine, or the winner when that one lies beside the course. None after a skipped race.</summary>
    public static ShotCamera? OfResult(RaceManager manager)
    {
        RailController? star = manager.GetRailController(manager.LookAtLaneNo);
        if (star is null or { EndsOffCourse: true })
            star = manager.Rails.Where(static rail => !rail.EndsOffCourse).MinBy(static rail => rail.GoalTime);
        if (star?.GetAttachedMachineObject() is not { } machine || star.DrawnDistance < star.GoalDistance)
            return null;
        machine.SetActive(true);
        machine.GetComponent<MachineObject>()?.SetPhysicsNoPhysics(); // or it would roll on
        Shot shot = ShotTrial.FirstInSight(ShotBook.AtRest, star, star.BodyDistance) ?? ShotBook.FromAbove;
        return new ShotCamera(manager, star, shot with { Height = 0.74f, Field = 40, Seconds = 12 }, 1)
        {
            TargetLane = star.StartLaneNo,
            IsAlone = true,
        };
    }

    public ShotCamera On(Camera current_camera)
    {
        Initialize(current_camera, target_object: null, section_object: null, camera_param: null);
        return this;
    }

    public override bool Update(GameObject? target_object)
    {
        if (target_object == null)
            return false;
        RaceUtility.SetRaceTimeScale(pace);
        float share = Math.Min(1, m_since / shot.Seconds);
        m_since += App.Current.Clock.UnscaledDelta;
        Take(
            shot.Film(rail, target_object.Transform, CurrentCamera.Aspect, share, IsAlone ? null : Rivals.Nearest(manager, rail, 0), m_turn)
        );
        return true;
    }

    public override bool IsEqualEvent(in EventData check_data) => true;

    public override void Terminate()
    {
        base.Terminate();
        RaceUtility.ResetTimeScale();
    }
}

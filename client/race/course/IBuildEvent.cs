namespace Tavrin.Client.Race;

/// <summary>Hears from the builders on its own node.</summary>
public interface IBuildEvent
{
    void OnEndBuild(BuildEventArgs args);
}

public abstract class BuildEventArgs
{
    /// <summary>Tells every receiver on the builder's node.</summary>
    public void Send(GameObject node)
    {
        foreach (IBuildEvent receiver in node.GetComponents<IBuildEvent>())
            receiver.OnEndBuild(this);
    }
}

/// <summary>A course stands.</summary>
public sealed class BuildEventArgs_Course : BuildEventArgs;

/// <summary>A machine stands. Who takes it owns it.</summary>
public sealed class BuildEventArgs_Machine(int lane_no, GameObject target_machine) : BuildEventArgs
{
    public int LaneNo { get; } = lane_no;
    public GameObject TargetMachine { get; } = target_machine;
}

/*
 * Switches the red and the blue lamp of a start signal so that at most one is lit. The three named
 * setters go through ChangeStatus, which also records the status.
 */
namespace Tavrin.Client.Race;

/// <summary>The lamps of a start signal beside the track.</summary>
public sealed class PropStartSignal : Component
{
    public enum Status
    {
        EXTINCTION,
        RED_SIGNAL,
        BLUE_SIGNAL,
    }

    [SceneData]
    private GameObject m_red = null!,
        m_blue = null!;

    public Status CurrentStatus { get; private set; }

    public void ChangeStatus(int status)
    {
        // A number outside 0 to 2 is ignored: the lamps and CurrentStatus stay as they were.
        if (status is < (int)Status.EXTINCTION or > (int)Status.BLUE_SIGNAL)
            return;
        CurrentStatus = (Status)status;
        m_red.SetActive(CurrentStatus == Status.RED_SIGNAL);
        m_blue.SetActive(CurrentStatus == Status.BLUE_SIGNAL);
    }

    public void SetToExtinction() => ChangeStatus((int)Status.EXTINCTION);

    public void SetToRedSignal() => ChangeStatus((int)Status.RED_SIGNAL);

    public void SetToBlueSignal() => ChangeStatus((int)Status.BLUE_SIGNAL);
}

namespace Tavrin.Client.Race;

/// <summary>The lamps of a start signal beside the track.</summary>
public sealed class PropStartSignal : Component
{
    public enum Status { EXTINCTION, RED_SIGNAL, BLUE_SIGNAL }

    public Status CurrentStatus { get; private set; }

    public void ChangeStatus(int status)
    {
        if (status is >= (int)Status.EXTINCTION and <= (int)Status.BLUE_SIGNAL) CurrentStatus = (Status)status;
    }

    public void SetToExtinction() => CurrentStatus = Status.EXTINCTION;
    public void SetToRedSignal() => CurrentStatus = Status.RED_SIGNAL;
    public void SetToBlueSignal() => CurrentStatus = Status.BLUE_SIGNAL;
}

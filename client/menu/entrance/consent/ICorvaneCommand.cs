namespace Tavrin.Client.Corvane;

/// <summary>One call of a consent flow.</summary>
public interface ICorvaneCommand
{
    /// <summary>Sends it; none when it can't be built.</summary>
    WebRequest? Request(CorvaneCore core);

    /// <summary>Takes over what the answer carries.</summary>
    bool ResponseCheck(CorvaneCore core, WebRequest request);
    int GetErrorCode();
}

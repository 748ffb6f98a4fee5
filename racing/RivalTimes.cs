namespace Tavrin.Racing;

/// <summary>How long one of the catalogue's rivals needs on a course. The content builder lets it run there.</summary>
/// <param name="Seconds">At level 1, 2, 3 ...; behind the last one it often leaves the track.</param>
public sealed record RivalTimes(int StageId, int Rival, double[] Seconds)
{
    /// <summary>Below the server's content: the times of everybody who races on a course.</summary>
    public static string FileOf(int courseId) => $"rivals/{courseId}.json";
}

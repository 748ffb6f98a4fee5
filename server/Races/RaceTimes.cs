namespace Tavrin.Server.Races;

/// <summary>Race times where the server writes them as text.</summary>
public static class RaceTimes
{
    /// <summary>Minutes, seconds and milliseconds; dashes for a time that doesn't exist.</summary>
    public static string Text(int milliseconds) =>
        milliseconds <= 0 ? "--:--.---" : $"{milliseconds / 60000}:{milliseconds / 1000 % 60:00}.{milliseconds % 1000:000}";
}

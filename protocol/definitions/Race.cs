/*
 * Numbers single-race difficulty from 1 in rising order, so a larger value is harder.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Difficulty of single races.</summary>
public static class Race
{
    public const int RACE_SINGLE_DIFFICULTY_TYPE_EASY = 1;
    public const int RACE_SINGLE_DIFFICULTY_TYPE_HARD = 2;
    public const int RACE_SINGLE_DIFFICULTY_TYPE_VERY_HARD = 3;
}

/*
 * Numbers reward kinds from 0, so an unset integer reads as the default kind.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Reward kinds.</summary>
public static class RewardType
{
    public const int REWARD_TYPE_DEFAULT = 0;
    public const int REWARD_TYPE_SINGLE_RACE = 1;
    public const int REWARD_TYPE_LEVEL_UP = 2;
    public const int REWARD_TYPE_SEASON_MILE = 3;
}

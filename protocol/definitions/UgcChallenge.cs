/*
 * Two codes tell rewards for completing from rewards for winning.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Challenge reward types.</summary>
public static class UgcChallenge
{
    public const int REWARD_TYPE_COMPLETE = 1;
    public const int REWARD_TYPE_WIN = 2;
}

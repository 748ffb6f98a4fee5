/*
 * Keeps the followed users with their two counts and sorts the list in place on request. One key
 * decides, the profile id settles ties, and the direction is applied to the finished comparison.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Whom the player follows.</summary>
public sealed class FollowUserInfo
{
    public enum SortType
    {
        ProfileId,
        Level,
        LastLoginTime,
    }

    public enum SortOrder
    {
        Ascending,
        Descending,
    }

    public List<FollowUser>? FollowList { get; set; }
    public int CurrentFollowCount { get; set; }
    public int MaxFollowCount { get; set; }

    public void SortFollowList(SortType type, SortOrder order)
    {
        if (FollowList is null || !Enum.IsDefined(type) || !Enum.IsDefined(order))
            return;
        // The factor turns the tie-break round as well: with Descending, two users of level 5
        // stand with the later profile id first.
        int way = order == SortOrder.Ascending ? 1 : -1;
        FollowList.Sort(
            (a, b) =>
                way
                * type switch
                {
                    SortType.Level when a.level != b.level => a.level.CompareTo(b.level),
                    SortType.LastLoginTime when a.lastLoginTime != b.lastLoginTime => a.lastLoginTime.CompareTo(b.lastLoginTime),
                    _ => string.Compare(a.profileId, b.profileId, StringComparison.CurrentCulture), // equal ones keep their order
                }
        );
    }
}

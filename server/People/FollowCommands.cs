/*
 * Keeps whom a player follows, as one FollowDocument for each pair of owner and followed profile.
 * Record turns a profile id into what the list shows, from Server.People or else from a player's
 * account; its null means that nobody is found behind the id. List leaves such entries out, and
 * Follow refuses them as new ones and clears away old ones when the list is full. Remove works on
 * the saved entry alone.
 */
namespace Tavrin.Server.Profiles;

/// <summary>A player follows another one. Id is the other's profile id.</summary>
public sealed class FollowDocument : Document
{
    public long At { get; set; }
}

/// <summary>Following players and computer players.</summary>
public sealed class FollowCommands : CommandGroup
{
    private const int Most = 100;

    [Command("friend/followList", Reads = true)]
    public ApiTavrinResponseFriendFollowList List(Request request)
    {
        // Record gives null for those who are gone, and OfType drops the nulls.
        List<FollowUser> users =
        [
            .. request
                .Store.All<FollowDocument>(request.UserId)
                .Select(follow => Record(request, follow.Id.ToString()))
                .OfType<FollowUser>(),
        ];
        // The count is of those shown: 100 saved entries of which 3 are gone give 97.
        return new ApiTavrinResponseFriendFollowList
        {
            followList = users,
            currentFollowCount = users.Count,
            maxFollowCount = Most,
        };
    }

    [Command("friend/follow")]
    public ApiTavrinResponseFriendFollow Follow(Request request, ApiTavrinRequestFriendFollow body)
    {
        request.Require(
            body.friendProfileId != request.Player.ProfileId && Record(request, body.friendProfileId) is not null,
            ErrorCode.GAME_FRIEND_UNKNOWN_FOLLOW_USER
        );
        // Parsing comes after Record has found the id, so text that belongs to nobody is refused
        // above and doesn't throw here.
        long id = long.Parse(body.friendProfileId);
        request.Require(request.Store.Find<FollowDocument>(request.UserId, id) is null, ErrorCode.GAME_FRIEND_ALREADY_FOLLOW_USER);
        List<FollowDocument> followed = [.. request.Store.All<FollowDocument>(request.UserId)];
        if (followed.Count >= Most)
        {
            // Racers that have been given up stand in no list.
            foreach (FollowDocument gone in followed.FindAll(follow => Record(request, follow.Id.ToString()) is null))
                request.Store.Delete(gone);
        }
        // Counted anew, since the clearing may have made room: 100 entries with 2 gone leave 98
        // and pass, 100 with none gone are refused.
        request.Require(request.Store.All<FollowDocument>(request.UserId).Count < Most, ErrorCode.GAME_FRIEND_FOLLOW_LIMIT);
        request.Store.Save(
            new FollowDocument
            {
                Owner = request.UserId,
                Id = id,
                At = request.Now,
            }
        );
        return new ApiTavrinResponseFriendFollow();
    }

    [Command("friend/remove")]
    public ApiTavrinResponseFriendRemove Remove(Request request, ApiTavrinRequestFriendRemove body)
    {
        // Text that isn't a number is treated like an id that isn't followed. Record isn't asked,
        // so somebody who is gone can still be removed.
        FollowDocument? follow = long.TryParse(body.friendProfileId, out long id)
            ? request.Store.Find<FollowDocument>(request.UserId, id)
            : null;
        request.Require(follow is not null, ErrorCode.GAME_FRIEND_UNKNOWN_FOLLOW_USER);
        request.Store.Delete(follow);
        return new ApiTavrinResponseFriendRemove();
    }

    private FollowUser? Record(Request request, string profileId)
    {
        if (Server.People.Find(profileId) is { } person)
        {
            return new FollowUser
            {
                profileId = profileId,
                name = person.Name,
                level = person.Level,
                lastLoginTime = (uint)person.LastSeen(request.Now),
                userDisplayData = person.Display,
            };
        }
        return PlayerDocument.WithAccount(request.Store, profileId) is { } player
            ? new FollowUser
            {
                profileId = profileId,
                name = player.Name,
                level = player.Level,
                lastLoginTime = (uint)player.LastSeen(),
                userDisplayData = Shown.Display(player),
            }
            : null;
    }
}

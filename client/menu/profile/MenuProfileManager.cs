/*
 * Wraps the server calls of the profile screens and holds their answers as properties. Calls about
 * a given player go through SendFor, which turns an empty id away; the rest go straight to
 * m_requests. Both use the SceneObject of the moment, so a screen sets it before it asks. Callers
 * learn the outcome through a callback and then read the properties. A fresh profile clears the
 * race histories, which are kept without the player's id.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Sends what the profile screens ask of the server, one call at a time, and keeps the last answers for them.</summary>
public sealed class MenuProfileManager
{
    private readonly SingleRequest m_requests = new();

    /// <summary>The screen in front: calls go through it.</summary>
    public SceneObject? SceneObject { get; set; }
    public FollowUserInfo? FollowInfo { get; set; }
    public UserProfileInfo? ProfileInfo { get; set; }
    public List<RaceResult>? RaceResultsList { get; set; }
    public OfficialRaceHistoryInfo? OfficialRaceHistoryInfo { get; set; }
    public UserCupRaceHistoryInfo? UserCupRaceHistoryInfo { get; set; }
    public FriendRaceHistoryInfo? FriendRaceHistoryInfo { get; set; }

    /// <summary>
    /// Makes a new manager on each call, so screens share answers by handing the same one on.
    /// </summary>
    public static MenuProfileManager GetInstance() => new();

    /// <summary>
    /// Fills the existing ProfileInfo object again instead of replacing it, so a screen that holds
    /// it sees the new values.
    /// </summary>
    public void RequestUserProfileInfo(string profile_id, Action<bool> on_recieved) =>
        SendFor(profile_id, Api.UserProfileInfo, new() { targetProfileId = profile_id }, on_recieved, answer =>
        {
            (ProfileInfo ??= new UserProfileInfo()).Take(answer);
            // This one also tells RequestUserProfileRaceAchievement whether to ask, so clearing it
            // sends the next call to the server.
            OfficialRaceHistoryInfo = null;
            UserCupRaceHistoryInfo = null;
            FriendRaceHistoryInfo = null; // those were of somebody else
        });

    /// <summary>The race record; asked only once for each player.</summary>
    public void RequestUserProfileRaceAchievement(string profile_id, Action<bool> on_recieved)
    {
        // The test doesn't look at profile_id: another player's profile must be requested first,
        // as that clears this. The callback then runs before the method returns.
        if (OfficialRaceHistoryInfo is not null)
        {
            on_recieved(true);
            return;
        }
        SendFor(profile_id, Api.UserProfileRaceAchievement, new() { targetProfileId = profile_id }, on_recieved, answer =>
            (OfficialRaceHistoryInfo, UserCupRaceHistoryInfo, FriendRaceHistoryInfo) = (
                answer.officialRaceHistoryInfo.DeepClone(),
                answer.userCupRaceHistoryInfo.DeepClone(),
                answer.friendRaceHistoryInfo.DeepClone()
            )
        );
    }

    /// <summary>
    /// One list serves all categories: the answer for another race_category or player replaces it.
    /// </summary>
    public void RequestUserProfileRaceHistory(string target_profile_id, int race_category, Action<bool> on_recieved) =>
        SendFor(
            target_profile_id,
            Api.UserProfileRaceHistory,
            new() { targetProfileId = target_profile_id, raceCategory = race_category },
            on_recieved,
            answer => RaceResultsList = answer.raceResultHistoryList.DeepClone()
        );

    /// <summary>
    /// Stores nothing here: ProfileInfo keeps the machine it was fetched with, even after success.
    /// </summary>
    public void RequestUserProfileUpdateMachineId(int machine_id, Action<bool> on_recieved) =>
        m_requests.Ask(SceneObject, Api.UserProfileUpdateProfileMachineId, new() { profileMachineId = machine_id }, on_recieved);

    /// <param name="is_lock">The wire's name; true means that others may see the race record.</param>
    public void RequestUserProfileUpdateProfileStatus(bool is_lock, Action<bool> on_recieved) =>
        m_requests.Ask(SceneObject, Api.UserProfileUpdateProfileStatus, new() { isHistoryLock = is_lock }, on_recieved);

    /// <param name="on_recieved">Gets what the server now shows with the player's name; null when it has refused.</param>
    public void RequestUserProfileChangeTrophy(int trophy_id, int my_plate_id, Action<UserDisplayData?>? on_recieved) =>
        m_requests.Send(
            SceneObject,
            Api.UserProfileUpdateProfileUserDisplayData,
            new() { trophyId = trophy_id, myPlateId = my_plate_id },
            answer => on_recieved.SafeInvoke(answer?.userDisplayData.DeepClone())
        );

    /// <summary>
    /// Writes the icon into ProfileInfo to save a new profile request; with no profile loaded there
    /// is nothing to update.
    /// </summary>
    public void RequestUserProfileUpdateUserIcon(string user_icon_id, Action<bool> on_recieved) =>
        m_requests.Ask(SceneObject, Api.UserProfileUpdateProfileUserIcon, new() { userIconId = user_icon_id }, on_recieved, _ =>
        {
            if (ProfileInfo is not null)
                ProfileInfo.UserIconID = user_icon_id;
        });

    public void RequestFriendFollowList(Action<bool> on_recieved) =>
        m_requests.Ask(SceneObject, Api.FriendFollowList, new(), on_recieved, answer =>
        {
            FollowInfo ??= new FollowUserInfo();
            FollowInfo.FollowList = answer.followList.DeepClone();
            FollowInfo.CurrentFollowCount = answer.currentFollowCount;
            FollowInfo.MaxFollowCount = answer.maxFollowCount;
        });

    /// <summary>
    /// FollowInfo is left alone, so a list shows the change after the next RequestFriendFollowList.
    /// The same goes for RequestFriendRemove.
    /// </summary>
    public void RequestFriendFollow(string profile_id, Action<bool> on_recieved) =>
        SendFor(profile_id, Api.FriendFollow, new() { friendProfileId = profile_id }, on_recieved);

    public void RequestFriendRemove(string profile_id, Action<bool> on_recieved) =>
        SendFor(profile_id, Api.FriendRemove, new() { friendProfileId = profile_id }, on_recieved);

    /// <summary>
    /// An empty id gets false at once and nothing is sent. Otherwise take stores the answer;
    /// callers count on that being done before on_recieved, as the card reads ProfileInfo in its
    /// callback.
    /// </summary>
    private void SendFor<TRequest, T>(
        string profile_id,
        Command<TRequest, T> command,
        TRequest request,
        Action<bool> on_recieved,
        Action<T>? take = null
    )
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        if (string.IsNullOrEmpty(profile_id))
            on_recieved(false);
        else
            m_requests.Ask(SceneObject, command, request, on_recieved, take);
    }
}

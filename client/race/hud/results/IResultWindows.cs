using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Windows that a race's result opens and that belong to the menu, which fills this in.</summary>
public interface IResultWindows
{
    static IResultWindows Current { get; set; } = null!;

    void OpenProfile(string profile_id);

    /// <summary>False when there is nothing to show.</summary>
    bool OpenMachine(MachineSetting machine, Action on_closed);

    /// <summary>False without rewards.</summary>
    bool OpenRewards(List<SimpleItem> rewards, Action on_closed, string title, string message = "");

    /// <summary>Offers to keep a build as the best one.</summary>
    /// <param name="ugc_id">Not 0: of this race of a station, otherwise of the course.</param>
    void OfferBestMachine(List<PartsPresetData> build, long time, int course_id, long ugc_id);
    ITeamInvitations NewInvitations();
}

/// <summary>Whom the player, as a team's leader, may invite.</summary>
public interface ITeamInvitations
{
    int countInvitable { get; }
    bool IsInvitable(string profile_id);
    void InitializeAndQueryProfileIds(SceneObject scene_object, IEnumerable<string> profileids, Action end);
    void RequestTeamInviteRequest(string profile_id, Action<bool> on_recieved);
}

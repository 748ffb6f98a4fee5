/*
 * Keeps the server's word on which players may be invited, and on whether the own player may
 * invite at all. A screen starts with one of the two initialisers, which wait for the user data,
 * read the team id and ask through Check. Later portions go through QueryProfileIds, which leaves
 * out ids already answered. An invitation that went through takes the player out of the list.
 * Clear drops the scene, and without one no request is sent.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Lets a team's leader invite players from other screens: asks once whom, remembers the answer, sends the invitation.</summary>
public sealed class InviteProcess : ITeamInvitations
{
    private const int LEADER = 1;

    /// <summary>
    /// m_asked holds ids that the server has answered, not those merely sent, so after a failed
    /// call they are asked again.
    /// </summary>
    private readonly List<string> m_invitable = [],
        m_asked = [];
    private readonly Dictionary<string, string> m_reasons = [];
    private SceneObject? m_scene;
    /// <summary>
    /// -1 means not known yet. Check fills the position only while it is negative, so the first
    /// answer counts until Clear.
    /// </summary>
    private int m_position = -1,
        m_team_id = -1;
    private bool m_has_nobody;

    public bool isInitialized { get; private set; }
    public int countInvitable => m_invitable.Count;
    /// <summary>
    /// False before the end of initialisation, when the answer is simply not known.
    /// </summary>
    public bool canNotInviteFlg => isInitialized && !MayInvite;
    private bool MayInvite => m_position == LEADER && !m_has_nobody && m_team_id > 0;

    public bool IsInvitable(string profile_id) => m_invitable.Contains(profile_id);

    /// <summary>Asks again about somebody who couldn't be invited, and tells why not; nothing if he can be by now.</summary>
    public void AskWhyNot(string profile_id, Action<string> on_told)
    {
        m_reasons.Remove(profile_id); // without an answer there is nothing to tell
        // Goes straight to Check, because QueryProfileIds would skip an id that has been asked
        // before.
        Check([profile_id], () => on_told(IsInvitable(profile_id) ? "" : m_reasons.GetValueOrDefault(profile_id, "")));
    }

    /// <summary>For screens that ask later, in portions.</summary>
    public void Initialize(SceneObject scene_object, Action end)
    {
        m_scene = scene_object;
        // Asking about the own id is enough here: what is wanted is the position that comes with
        // the answer.
        ReadTeam(() => Check([OwnProfileId], () => Finish(end)));
    }

    /// <summary>For one fixed list of players.</summary>
    public void InitializeAndQueryProfileIds(SceneObject scene_object, IEnumerable<string> profileids, Action end)
    {
        List<string> others = [.. profileids.Where(static id => id.Length > 0 && id != OwnProfileId)];
        // With nobody left to ask about, no request is made and end runs before this method
        // returns.
        if (others.Count == 0)
        {
            m_has_nobody = true;
            Finish(end);
            return;
        }
        m_scene = scene_object;
        ReadTeam(() => QueryProfileIds(others, () => Finish(end)));
    }

    public void QueryProfileIds(IEnumerable<string>? profileids, Action end)
    {
        // The right to invite is tested only after initialisation. Before that the position is
        // still -1, and the very query that brings it would be blocked.
        if (profileids is null || isInitialized && !MayInvite)
            end();
        else
            Check([.. profileids.Where(id => id.Length > 0 && !m_asked.Contains(id))], end);
    }

    public void RequestTeamInviteRequest(string profile_id, Action<bool> on_recieved)
    {
        if (m_scene == null)
        {
            on_recieved(false);
            return;
        }
        HTTPConnection connection = m_scene.HTTPRequest(Api.TeamInviteRequest, new() { teamId = m_team_id, targetProfileId = profile_id });
        connection.OnSuccess.AddListener(answer =>
        {
            if (answer.Response is ApiTavrinResponseTeamInviteRequest { teamRequestInviteList: { } invited })
                m_invitable.RemoveAll(id => invited.Exists(player => player.profileId == id));
            on_recieved(answer.Response is ApiTavrinResponseTeamInviteRequest);
        });
        connection.OnError.AddListener(failed =>
        {
            // After a network error nothing is known about the player, so he stays in the list; a
            // refusal by the server takes him out.
            if (!failed.IsNetworkError)
                m_invitable.RemoveAll(id => id == profile_id); // in a team by now, for one
            on_recieved(false);
        });
    }

    public void Clear()
    {
        m_position = -1;
        m_team_id = -1;
        m_scene = null;
        isInitialized = false;
        m_invitable.Clear();
        m_asked.Clear();
    }

    private static string OwnProfileId => UserDataHolder.UserInfo.Body.profileId;

    /// <summary>
    /// The team id is read inside the callback, since before the synchronisation it could be out of
    /// date.
    /// </summary>
    private void ReadTeam(Action then) => MenuPvpUtility.UserDataSynchronizedWait(UserDataHolder.UserInfo, () =>
        {
            m_team_id = UserDataHolder.UserInfo.Body.myTeamId;
            then();
        });

    /// <summary>
    /// Calls end on every path, with nothing to ask, after an answer and after an error, so callers
    /// can chain their next step to it.
    /// </summary>
    private void Check(List<string> ids, Action end)
    {
        if (ids.Count == 0 || m_scene == null)
        {
            end();
            return;
        }
        HTTPConnection connection = m_scene.HTTPRequest(Api.TeamInviteCheck, new() { profileIdList = ids });
        connection.OnSuccess.AddListener(answer =>
        {
            if (answer.Response is ApiTavrinResponseTeamInviteCheck { checkList: { } checks } response)
            {
                if (m_position < 0)
                    m_position = response.position;
                m_invitable.AddRange(checks.Where(static c => c.inviteAble).Select(static c => c.profileId));
                // Except keeps the list free of duplicates when an id is asked again: with a and b
                // known, an answer for b and c adds only c.
                m_asked.AddRange(checks.Select(static c => c.profileId).Except(m_asked));
                foreach (InviteCheck check in checks)
                    m_reasons[check.profileId] = check.reason;
            }
            end();
        });
        connection.OnError.AddListener(_ => end());
    }

    private void Finish(Action end)
    {
        // Set before end runs, so the callback can already rely on canNotInviteFlg.
        isInitialized = true;
        end();
    }
}

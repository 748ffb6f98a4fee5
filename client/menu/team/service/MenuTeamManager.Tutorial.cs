/*
 * Works out which part of the team tour a player still has to see, puts a made-up team and chat in
 * place of real data, and shows the tour's talks and arrows. UpdateTutorialPhase sets the phase
 * from the tutorials already cleared. SetupTutorialData overwrites TeamExtension and
 * TeamCourseHome, so screens draw the made-up team through the same properties as a real one. The
 * static helpers take the next step as a callback, and those that have one run it at once when
 * their talk or arrow cannot be shown, so the tour does not get stuck.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The guided tour. While it runs, the screens show a team that was made up for it.
public sealed partial class MenuTeamManager
{
    /// <summary>
    /// UpdateTutorialPhase yields the first three values; ExistingUser_2nd has to be set through
    /// TutorialPhase.
    /// </summary>
    public enum TeamTutorialPhase
    {
        None,
        NewUser,
        ExistingUser_1st,
        ExistingUser_2nd,
    }

    /// <summary>
    /// MEMBERS counts the made-up friends besides the player. Each needs its own name and chat text
    /// in the text table, so a higher number needs new texts as well.
    /// </summary>
    private const int TALKING_PICTURE = 1,
        MEMBERS = 3;
    /// <summary>
    /// The start of the tour's text keys; the rest is appended, as in TEAM_BBS_NAME_2.
    /// </summary>
    private const string TEXT_DUMMY = "TEXT_ID_TEAM_TUTORIAL_DUMMY_";

    public TeamTutorialPhase TutorialPhase { get; set; }
    /// <summary>
    /// Has to be set before SetupTutorialData, which builds the team's course home from it.
    /// </summary>
    public CourseRecord? TutorialCourse { get; set; }

    /// <summary>
    /// TEAM is checked first: while it is not cleared the player counts as new, whatever
    /// TEAM_POSITION says. With TEAM alone cleared he gets ExistingUser_1st, with both None.
    /// </summary>
    public void UpdateTutorialPhase() =>
        TutorialPhase =
            !MenuTutorialManager.CheckClear(Definitions.Tutorial.TEAM) ? TeamTutorialPhase.NewUser
            : MenuTutorialManager.CheckClear(Definitions.Tutorial.TEAM_POSITION) ? TeamTutorialPhase.None
            : TeamTutorialPhase.ExistingUser_1st;

    /// <summary>Puts the made-up team in place of the real one, until that is fetched again.</summary>
    public void SetupTutorialData(out List<ChatPostInfo> chat_posts)
    {
        // Read once, so that the members' last logins are all counted back from the same moment.
        uint now = (uint)TimeUtility.GetNowUnixTime();
        // The player comes first as leader, with his own id and level but a made-up name. The
        // team's leader fields below read members[0], so he must stay at the top.
        List<TeamMember> members =
        [
            Member(Position.Leader, OwnProfileId, TEXT_DUMMY + "MEMBER_NAME_1", UserDataHolder.UserInfo.Body.level, 60),
        ];
        // Friend 1 is sub-leader with level 4, last seen 120 seconds ago; friend 3 has no
        // position, level 2 and 240 seconds.
        for (int n = 1; n <= MEMBERS; n++)
            members.Add(Member(n == 1 ? Position.SubLeader : Position.None, Friend(n), Friend(n), 5 - n, (uint)(60 + 60 * n)));
        TeamExtension = new TeamExtension
        {
            team = new Team
            {
                name = TextTable.GetText(TEXT_DUMMY + "TEAM_NAME"),
                shortName = TextTable.GetText(TEXT_DUMMY + "TEAM_INITIAL"),
                comment = TextTable.GetText(TEXT_DUMMY + "TEAM_COMMENT"),
                leaderProfileId = members[0].userProfile!.profileId,
                leaderUserName = members[0].userProfile!.name,
                policy = 4,
                region = 22,
                memberLimit = 20,
                emblem = "Emblem801",
                memberList = members,
                memberCount = members.Count,
            },
        };
        TeamCourseHome = getTutorialTeamCourseHome(TutorialCourse);
        // Reversed, so the posts stand in the order 3, 2, 1.
        chat_posts =
        [
            .. Enumerable
                .Range(1, MEMBERS)
                .Reverse()
                .Select(static n => new ChatPostInfo(
                    new ChatPost
                    {
                        profileId = Friend(n),
                        userName = TextTable.GetText(Friend(n)),
                        postType = (int)ChatPostType.Normal,
                        postBody = TextTable.GetText($"{TEXT_DUMMY}TEAM_BBS_TEXT_{n}"),
                    }
                )),
        ];

        // The text key serves as profile id too. It differs for each friend, and it ties his chat
        // post to his entry in the member list.
        static string Friend(int n) => $"{TEXT_DUMMY}TEAM_BBS_NAME_{n}";

        TeamMember Member(Position position, string profile_id, string name, int level, uint seconds_ago) =>
            new()
            {
                position = (int)position,
                userProfile = new UserProfile
                {
                    profileId = profile_id,
                    name = TextTable.GetText(name),
                    level = level,
                    lastLoggedinAt = now - seconds_ago,
                    userDisplayData = new UserDisplayData { trophyId = 40200000, myPlateId = 40300000 },
                },
            };
    }

    // What the tour shows on a screen. Where something is missing it goes on at once.

    public static void SetTutorialTalkLarge(List<string> talk_text_list, Action on_next, SceneObject? scene_object = null)
    {
        // A given scene that no longer lives counts as none, and the active one takes its place.
        if ((scene_object.OrNull() ?? SceneStock.GetActiveSceneObject()) is not { } scene)
        {
            on_next();
            return;
        }
        SceneRequest request = scene.OpenScene(
            SceneID.Talk,
            new TalkScene.Arg()
                .SetTexts(talk_text_list)
                .SetBackGgoundType(TalkScene.BackgroundTypes.Partial)
                .SetStand(TalkScene.Stands.LessonBottom)
        );
        // A refused talk will not be closed by the player, so the tour goes on from here instead
        // of from the finished event.
        if (request.IsRefused)
            on_next();
        else
            request.AddFinishedEvent(_ => on_next.SafeInvoke());
    }

    public static void SetTutorialTalkSmall(List<string>? message_list, Action on_next, RectTransform? parent, Vector3? offset = null)
    {
        // Without a living parent the talk hangs on the dialog root; if that is missing too, no
        // talk is made.
        parent = parent.OrNull() ?? DialogRoot.GetInstance?.RectTransform;
        RaceTutorialTalk? talk =
            message_list is null || parent == null
                ? null
                : RaceTutorialTalk.Instantiate(
                    new RaceTutorialTalk.Args
                    {
                        Message = new TutorialMessage { IllustIndex = TALKING_PICTURE, MessageList = message_list },
                        OnClosed = on_next,
                        Parent = parent,
                    }
                );
        // on_next runs either here or when the talk is closed. The offset is added to the place
        // the talk already has.
        if (!talk.IsAlive())
            on_next();
        else if (offset is { } way)
            talk.Transform.LocalPosition += way;
    }

    /// <summary>A tap anywhere goes on. Without a step of its own the arrow only points: the talk beside it takes the taps.</summary>
    public static void SetTutorialArrowActionHint(GameObject? button_obj, int arrow_position, Action? on_next, Vector3? offset = null)
    {
        if (button_obj == null)
        {
            on_next?.Invoke();
            return;
        }
        // The type follows from on_next: without a step the arrow is a staying hint, with one it
        // is an action hint that gets the step.
        int type = on_next is null ? Definitions.Tutorial.ARROW_TYPE_STAYING_HINT : Definitions.Tutorial.ARROW_TYPE_ACTION_HINT;
        MenuTutorialManager.InstantiateViewArrowObject(button_obj, arrow_position, type, on_next);
        if (offset is { } way)
            SetTutorialArrowPositionOffset(way);
    }

    /// <summary>
    /// Takes no next step, so with a missing button it just returns and the caller has to move the
    /// tour on.
    /// </summary>
    public static void SetTutorialArrowForceInduction(GameObject? button_obj, int arrow_position, Vector3? offset = null)
    {
        if (button_obj == null)
            return;
        MenuTutorialManager.InstantiateViewArrowObject(button_obj, arrow_position, Definitions.Tutorial.ARROW_TYPE_FORCE_INDUCTION);
        if (offset is { } way)
            SetTutorialArrowPositionOffset(way);
    }

    /// <summary>
    /// Moves the arrow that MenuTutorialManager holds, so it works after one was made. Offsets add
    /// up: two calls with 10 move it by 20.
    /// </summary>
    public static void SetTutorialArrowPositionOffset(Vector3 offset)
    {
        if (MenuTutorialManager.GetInstance().ArrowObj.OrNull() is { } arrow)
            arrow.Transform.LocalPosition += offset;
    }

    public static void DestoryTutorialArrow() => MenuTutorialManager.DestoryArrow();
}

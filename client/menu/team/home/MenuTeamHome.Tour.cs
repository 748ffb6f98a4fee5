/*
 * Leads the player through the tour by TutorialPhase, each phase a chain of callbacks in which
 * closing one talk opens the next. NewUser ends by setting ExistingUser_1st and calling StartTour
 * again. That phase leaves for MenuTeamMemberList, which sets ExistingUser_2nd and comes back, so
 * that Setup calls StartTour once more. The last phase opens a web page, sets None and goes to
 * MenuTeamTop.
 */
using System.Numerics;
using Tavrin.Protocol.Definitions;
using static Tavrin.Client.Menu.MenuTeamManager;

namespace Tavrin.Client.Menu;

// The guided tour's steps here. In between it visits the list of members.
public sealed partial class MenuTeamHome
{
    /// <summary>
    /// The number is joined on at the call: TEAM_TALK + 13 gives TEXT_ID_TUTORIAL_4007200_13.
    /// </summary>
    private const string TEAM_TALK = "TEXT_ID_TUTORIAL_4007200_",
        POSITION_TALK = "TEXT_ID_TUTORIAL_4007300_";

    [SceneData]
    private RectTransform m_obj_tutorial_talk = null!;

    /// <summary>Above the records and the chat, which she would cover otherwise.</summary>
    [SceneData]
    private RectTransform m_obj_tutorial_talk_above = null!;

    [SceneData]
    private GameObject m_obj_tutorial_cover = null!;

    /// <summary>
    /// Gather calls this before anything is shown, so the talk's parent stays hidden unless
    /// StartTour turns it on.
    /// </summary>
    private void HideTour()
    {
        DestoryTutorialArrow();
        m_obj_tutorial_cover.SetActive(false);
        m_obj_tutorial_talk.Parent!.GameObject.SetActive(false);
    }

    private void StartTour()
    {
        m_obj_tutorial_talk.Parent!.GameObject.SetActive(true);
        switch (m_manager.TutorialPhase)
        {
            case TeamTutorialPhase.NewUser:
                Say([TEAM_TALK + 13], () =>
                {
                    Point(m_parent_team_home_chat_plate);
                    // The arrow set just before stays while this talk is open, as Say removes it
                    // only on closing.
                    SayAbove([TEAM_TALK + 14], () => Say([TEAM_TALK + 15, TEAM_TALK + 16], () => Clear(Tutorial.TEAM, () =>
                            {
                                m_manager.TutorialPhase = TeamTutorialPhase.ExistingUser_1st;
                                StartTour();
                            })));
                });
                break;
            case TeamTutorialPhase.ExistingUser_1st:
                SetTutorialTalkLarge([POSITION_TALK + 1], () =>
                {
                    m_obj_tutorial_cover.SetActive(true);
                    Point(m_text_my_best_record.RectTransform!);
                    SayAbove([POSITION_TALK + 3], () =>
                    {
                        HideTour();
                        MenuTeamMemberList.ChangeScene(m_manager, filter: null, sort: null, SceneID.TeamHome, 1);
                    });
                });
                break;
            case TeamTutorialPhase.ExistingUser_2nd:
                Say([POSITION_TALK + 8], () => Clear(Tutorial.TEAM_POSITION, () => m_scene_object
                            .OpenScene(SceneID.WebView, URLList.Destination.HowToTeam)
                            .AddFinishedEvent(_ =>
                            {
                                // With None, IsTour turns false, so a home opened after this polls
                                // the chat instead of starting the tour.
                                m_manager.TutorialPhase = TeamTutorialPhase.None;
                                HideTour();
                                MenuUtility.WaitCount(1, () => MenuTeamTop.ChangeScene(m_manager, flag_auto_home: true));
                            })));
                break;
            default:
                HideTour();
                break;
        }
    }

    /// <summary>
    /// Say lifts its talk by 250 in y, SayAbove by nothing.
    /// </summary>
    private static readonly Vector3 s_above_footer = new(0, 250, 0);

    private void Say(List<string> texts, Action on_next) => Say(texts, on_next, m_obj_tutorial_talk, s_above_footer);

    private void SayAbove(List<string> texts, Action on_next) => Say(texts, on_next, m_obj_tutorial_talk_above, Vector3.Zero);

    private static void Say(List<string> texts, Action on_next, RectTransform parent, Vector3 offset) =>
        SetTutorialTalkSmall(
            texts,
            () =>
            {
                // The old arrow goes before on_next, because the next step may set its own through
                // Point, and that one would be lost.
                DestoryTutorialArrow();
                on_next();
            },
            parent,
            offset
        );

    /// <summary>At the whole row that this stands in.</summary>
    private static void Point(RectTransform part) =>
        SetTutorialArrowActionHint(part.Parent!.GameObject, Tutorial.ARROW_POSITION_UP, on_next: null);

    /// <summary>If the server refuses, the tour goes on all the same, and comes again another time.</summary>
    private static void Clear(int tutorial_id, Action on_next)
    {
        // RequestClear is given no id, so the id is set on the manager beforehand. It goes back to
        // 0 before on_next starts another step.
        MenuTutorialManager.GetInstance().ActiveTutorialId = tutorial_id;
        MenuTutorialManager.RequestClear(
            (is_cleared, _) =>
            {
                MenuTutorialManager.GetInstance().ActiveTutorialId = 0;
                if (!is_cleared)
                    MenuTutorialManager.ClearUserInfoFlag(tutorial_id); // else the next screen would begin it at once
                on_next();
            }
        );
    }
}

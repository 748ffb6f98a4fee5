/*
 * Runs the first-visit introduction of the cup menu as a coroutine: an opening talk, then a cover
 * over the screen, then an arrow and a talk for each key in turn. Setup starts Introduce when the
 * tutorial isn't cleared yet, and Introduce ends by asking for it to be recorded as cleared and
 * going on through nextSceneCourseParam. Each step waits until its callback reports it done. The
 * touch cover is kept in a field so that destroyTutorial can take it away at the end, or when the
 * screen is destroyed midway.
 */
using System.Collections;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

// At the first visit Wren points at each key and says what it is for.
public sealed partial class MenuUserCupTop
{
    private const int EXPLAINING = 1;

    /// <summary>The pages that follow the arrow, by key.</summary>
    private static readonly int[][] s_pages_of_key =
    [
        [4, 5],
        [6, 7],
        [8, 9],
        [10, 11],
    ];

    [SceneData]
    private RectTransform m_obj_tutorial_talk = null!;

    /// <summary>Above the lower keys, which she would cover otherwise.</summary>
    [SceneData]
    private RectTransform m_obj_tutorial_talk_above = null!;
    private PartialTouchCover? m_tutorial_touch_cover;

    /// <summary>
    /// Pages(4, 5) gives two text ids that end in _4 and _5.
    /// </summary>
    private static List<string> Pages(params int[] numbers) =>
        [.. numbers.Select(static number => $"TEXT_ID_TUTORIAL_{Definitions.Tutorial.EDIT_CUP}_{number}")];

    private IEnumerator Introduce()
    {
        yield return MenuUtility.Until(done =>
            m_scene_object
                .OpenScene(SceneID.Talk, new TalkScene.Arg().SetTexts(Pages(1, 2)).SetBackGgoundType(TalkScene.BackgroundTypes.Partial))
                .AddFinishedEvent(_ => done())
        );
        m_tutorial_touch_cover = PartialTouchCover.Instantiate(new PartialTouchCover.ArgsForFullScreen());
        yield return Say(Pages(3));
        // Row and key meet by number, so a new ButtonType needs a row of its own in
        // s_pages_of_key, or the index below runs past the end.
        foreach (ButtonType key in Enum.GetValues<ButtonType>())
        {
            yield return MenuUtility.Until(done =>
                MenuTutorialManager.InstantiateViewArrowObject(
                    GetButtonObject(key),
                    Definitions.Tutorial.ARROW_POSITION_UP,
                    Definitions.Tutorial.ARROW_TYPE_ACTION_HINT,
                    done
                )
            );
            // It says "here": the arrow stays.
            yield return Say(Pages(s_pages_of_key[(int)key]), is_above: key >= ButtonType.Entry);
            MenuTutorialManager.DestoryArrow();
        }
        yield return Say(Pages(12));
        // Without an answer the player goes on all the same, and hears it again next time.
        destroyTutorial();
        MenuTutorialManager.GetInstance().ActiveTutorialId = Definitions.Tutorial.EDIT_CUP;
        MenuTutorialManager.RequestClear(
            (_, _) =>
            {
                MenuTutorialManager.GetInstance().ActiveTutorialId = 0;
                // The answer can come after the player has left the screen, which must not change
                // scenes then.
                if (this != null)
                    nextSceneCourseParam();
            }
        );
    }

    private IEnumerator Say(List<string> pages, bool is_above = false) =>
        MenuUtility.Until(done =>
            RaceTutorialTalk.Instantiate(
                new RaceTutorialTalk.Args
                {
                    Message = new TutorialMessage { IllustIndex = EXPLAINING, MessageList = pages },
                    OnClosed = done,
                    Parent = is_above ? m_obj_tutorial_talk_above : m_obj_tutorial_talk,
                }
            )
        );

    private void destroyTutorial()
    {
        // No live cover means that the introduction never got that far or is already cleared away,
        // and the arrow is then left alone too.
        if (!m_tutorial_touch_cover.IsAlive())
            return;
        MenuTutorialManager.DestoryArrow();
        Destroy(m_tutorial_touch_cover.GameObject);
    }

    protected override void OnDestroyed()
    {
        destroyTutorial();
        base.OnDestroyed();
    }
}

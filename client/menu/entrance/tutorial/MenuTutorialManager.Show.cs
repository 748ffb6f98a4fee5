/*
 * Shows the due step of a lesson and tells the caller which button to point at. The static entries
 * turn the scene into a name, wait for a dialog if need be, and hand over to the private
 * executeTutorial. That one takes the rows from getActiveMasterData, moves ActiveTutorialId and
 * ActiveDataId past them and plays their words as a talk or a message box. The OnStep callback
 * runs after the words, so true means that a step was found, not that the player has seen it.
 * ClearTutorial later judges by the same two ids whether the lesson is over.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

public sealed partial class MenuTutorialManager
{
    /// <summary>Receives the button to point at, where and how the arrow stands, and whether a page belongs to the step.</summary>
    public delegate void OnStep(int button_id, int arrow_position, int arrow_type, bool flag_webview);

    /// <summary>Shows what is due on a screen, once its dialog has opened if it has one. False when nothing is.</summary>
    public static bool ExecuteTutorial(
        OnStep? on_finished,
        SelectDialog? dialog = null,
        Footer.SceneNameParam scene_name_param = Footer.SceneNameParam.Invalid,
        int search_start_tutorial_id = 0,
        List<int>? ignore_tutorial_id_list = null,
        SceneID target_scene_id = SceneID.Boot
    )
    {
        if (NameOf(target_scene_id, scene_name_param) is not { Length: > 0 } name)
            return false;
        MenuTutorialManager own = GetInstance();
        if (!dialog.IsAlive() || dialog.FlagOpened)
            return own.executeTutorial(name, on_finished, search_start_tutorial_id, ignore_tutorial_id_list) is not null;
        // Only looks, because the caller needs an answer before the dialog is open; the ids move
        // when the step is really shown.
        if (own.getActiveMasterData(name, search_start_tutorial_id, ignore_tutorial_id_list) is null)
            return false;
        // The search runs anew at that moment, so what is due may differ from what was found
        // above.
        dialog.OnOpened.AddListener(() => own.executeTutorial(name, on_finished, search_start_tutorial_id, ignore_tutorial_id_list));
        return true;
    }

    /// <summary>
    /// Tells whether this lesson could begin here from its first row, and shows nothing. A lesson
    /// in progress shuts out the others: with 7 active, asking for 9 gives false, while 7 itself is
    /// still looked up.
    /// </summary>
    public static bool CheckEnableExecuteTutorial(
        int tutorial_id,
        SelectDialog? dialog = null,
        Footer.SceneNameParam scene_name_param = Footer.SceneNameParam.Invalid,
        int search_start_tutorial_id = 0,
        List<int>? ignore_tutorial_id_list = null,
        SceneID target_scene_id = SceneID.Boot
    )
    {
        if (Player is not { } player || CheckClear(tutorial_id) || GetActiveTutorialId() >= 1 && GetActiveTutorialId() != tutorial_id)
            return false;
        // A dialog that is still opening gives false here, whereas ExecuteTutorial would wait for
        // it.
        if (dialog.IsAlive() && !dialog.FlagOpened || NameOf(target_scene_id, scene_name_param) is not { } name)
            return false;
        return getStartTutorialMasterDataId(tutorial_id, player.level, search_start_tutorial_id, name, ignore_tutorial_id_list) != 0;
    }

    /// <summary>None when no scene is active.</summary>
    private static string? NameOf(SceneID target, Footer.SceneNameParam param)
    {
        // Boot is the default of the public methods and stands for the scene that is active now.
        if (target == SceneID.Boot)
        {
            if (SceneStock.GetActiveSceneObject() is not { } active)
                return null;
            target = active.SceneID;
        }
        return Footer.GetSceneName(target, param);
    }

    /// <summary>All that most screens need: shows the step, points at its button, ends the lesson after the last one.</summary>
    public static void executeTutorial(
        Func<int, GameObject?>? getButtonObject,
        Footer.SceneNameParam scene_name_param = Footer.SceneNameParam.Invalid,
        Action<bool>? on_finished = null
    ) =>
        ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                // With an action hint, a tap anywhere shows the next step of the active scene.
                // That step has no button lookup, so it can bring words but no arrow.
                InstantiateViewArrowObject(getButtonObject?.Invoke(button_id), arrow_position, arrow_type, () =>
                    executeTutorial(getButtonObject: null, Footer.SceneNameParam.Invalid, on_finished)
                );
                // Called after each step, but the server is asked only once ActiveDataId has left
                // the lesson. Until then on_finished isn't called.
                ClearTutorial(on_finished);
            },
            scene_name_param: scene_name_param
        );

    private List<TutorialMaster>? executeTutorial(
        string scene_name,
        OnStep? on_finished,
        int search_start_tutorial_id,
        List<int>? ignore_tutorial_id_list
    )
    {
        // Both are checked before any state changes, so a null result leaves the lesson where it
        // was.
        if (
            SceneStock.GetActiveSceneObject() is not { } scene
            || getActiveMasterData(scene_name, search_start_tutorial_id, ignore_tutorial_id_list) is not { } group
        )
            return null;
        ActiveTutorialId = group[0].tutorialId;
        DestoryArrow();
        // Relies on row ids without gaps: three rows from 41 on give 44. It must be set before
        // Answer runs, since ClearTutorial compares the lesson of this row with the active one.
        ActiveDataId = group[0].id + group.Count;

        string[] texts = [.. group.Select(static row => row.textId).Where(static text => !string.IsNullOrEmpty(text))];
        int kind = LastOf(static row =>
            row.dialogType is Definitions.Tutorial.DIALOG_TYPE_TALK or Definitions.Tutorial.DIALOG_TYPE_DIALOG ? row.dialogType : 0
        );
        // A talk gets all the texts, a message box only the first. Without words Answer runs at
        // once, before this method returns.
        if (texts.Length > 0 && kind == Definitions.Tutorial.DIALOG_TYPE_TALK)
            Talk(scene, texts, IsAtTop(group), Answer);
        else if (texts.Length > 0 && kind == Definitions.Tutorial.DIALOG_TYPE_DIALOG)
            MenuUtility.InstantiateMessageBoxOk(texts[0], Answer);
        else
            Answer();
        return group;

        // The last positive value wins and 0 means none: button ids 0, 0, 12 give 12. The arrow's
        // place may thus come from an earlier row than its button.
        int LastOf(Func<TutorialMaster, int> value) => group.Select(value).LastOrDefault(static found => found > 0);
        void Answer() =>
            on_finished?.Invoke(
                LastOf(static row => row.buttonId),
                LastOf(static row => row.arrowPosition),
                LastOf(static row => row.arrowType),
                group.Exists(static row => row.dialogType == Definitions.Tutorial.DIALOG_TYPE_WEBVIEW)
            );
    }

    /// <summary>In a row that points at nothing, the arrow's place is the talk's.</summary>
    private static bool IsAtTop(List<TutorialMaster> group) =>
        group.Exists(static row => row is { buttonId: 0, arrowPosition: Definitions.Tutorial.ARROW_POSITION_UP });

    /// <summary>Until the talk stands, nothing below it may be tapped.</summary>
    private void Talk(SceneObject scene, string[] texts, bool is_at_top, Action on_finished)
    {
        TouchCoverObj = PartialTouchCover.Instantiate(new PartialTouchCover.ArgsForFullScreen())?.GameObject;
        SceneRequest request = scene.OpenScene(
            SceneID.Talk,
            new TalkScene.Arg()
                .SetTexts([.. texts])
                .SetBackGgoundType(TalkScene.BackgroundTypes.Partial)
                .SetStand(is_at_top ? TalkScene.Stands.LessonTop : TalkScene.Stands.LessonBottom)
        );
        // When no talk comes of the request, no animation will end, so the cover is removed here;
        // otherwise it would go on blocking the screen.
        request.OnLoadEnd.AddListener(talk =>
        {
            if (talk.IsAlive())
                talk.OnOpenAnimationEnd.AddListener(DestoryTouchCover);
            else
                DestoryTouchCover();
        });
        request.AddFinishedEvent(_ => on_finished());
    }
}

/*
 * Plays the story around a new player's first two races, as coroutines nested in Run. Run yields
 * ShowOpeningMovie before it builds the first race, and ShowTutorial once the race is ready.
 * ShowTutorial speaks through Say, offers the skip before the first race and then hands over to
 * ShowRace; a skip that went through ends the scene instead. Answers come back through callbacks
 * into captured locals, since an iterator can't have out or ref parameters.
 */
using System.Collections;
using Tavrin.Client.Race;
using MessageType = Tavrin.Client.Race.PreRaceTutorialScriptableObject.MessageType;

namespace Tavrin.Client.Menu;

/// <summary>The two races that a new player sees first, with Wren's words around them. Before the first one both can be skipped.</summary>
public sealed partial class RaceSceneManager
{
    /// <summary>
    /// Sent together in one request, so a single answer decides about both races.
    /// </summary>
    private const int RACE_INTRODUCTION_1 = 1000100,
        RACE_INTRODUCTION_2 = 1000200;

    /// <summary>Where films can't be played, the dialog closes at once.</summary>
    private IEnumerator ShowOpeningMovie()
    {
        // Lets at least one frame pass, and more until the sounds are ready, because the next step
        // already uses them.
        do yield return null;
        while (!SoundStock.IsInitialized);
        SoundUtility.PlayBGM(-1);
        yield return Show(
            SceneID.MovieDialog,
            new MovieDialogScene.SceneArgs { MovieID = URLList.Destination.PlayMovie, InitialVolume = 100 }
        );
    }

    private IEnumerator ShowTutorial()
    {
        if (RaceType == SceneArgs.Type.TUTORIAL_2)
            yield return Say(MessageType.PROLOGUE_2);
        else
        {
            yield return Say(MessageType.PROLOGUE_1);
            bool skips,
                is_over = false;
            // Goes round again only when the player chose to skip and SkipTutorial didn't call
            // back. A player who stays leaves with is_over false and hears PREPADDOCK_1; a skip
            // that went through leaves with is_over true and never reaches ShowRace.
            do
            {
                skips = false;
                yield return AskToSkip(answer => skips = answer);
                if (skips)
                    yield return SkipTutorial(() => is_over = true);
            } while (skips && !is_over);
            if (is_over)
                yield break;
            yield return Say(MessageType.PREPADDOCK_1);
        }
        yield return ShowRace();
    }

    /// <summary>In front of the course, not of an empty page.</summary>
    private IEnumerator Say(MessageType step)
    {
        // Start is called only while the screen is faded out, so words spoken over a visible
        // course leave the fade alone.
        if (SceneFade() is { IsFadeOut: true } cover)
            cover.Start();
        bool is_over = false;
        var args = new RaceTutorialTalk.Args
        {
            MessageGroup = ResourceUtility.GetTutorialMessage(step),
            OnClosed = () => is_over = true,
            Parent = m_canvas_transform,
        };
        // Without a dialog OnClosed would never come, and the loop below would wait forever.
        if (RaceTutorialTalk.Instantiate(args) is null)
            yield break;
        while (!is_over)
            yield return null;
    }

    /// <summary>Asks twice: who skips doesn't see the races again.</summary>
    private static IEnumerator AskToSkip(Action<bool> on_answer)
    {
        while (true)
        {
            // Null means not answered yet. Both are declared inside the loop, so a player who
            // cancels the second box is asked the first question afresh.
            bool? goes_on = null,
                is_sure = null;
            MenuUtility
                .InstantiateMessageBox(
                    "TEXT_ID_RACE_TUTORIAL_SKIP_TITLE",
                    "TEXT_ID_RACE_TUTORIAL_SKIP",
                    flag_message_center: true,
                    "TEXT_ID_CONFIRM",
                    () => goes_on = true,
                    "TEXT_ID_SKIP",
                    () => goes_on = false
                )
                ?.TakeReturn();
            while (goes_on is null)
                yield return null;
            if (goes_on.Value)
                break;
            MenuUtility.InstantiateMessageBox(
                "TEXT_ID_RACE_TUTORIAL_SKIP_TITLE",
                "TEXT_ID_RACE_TUTORIAL_SKIP_CONFIRM",
                flag_message_center: true,
                "TEXT_ID_OK",
                () => is_sure = true,
                "TEXT_ID_CANCEL",
                () => is_sure = false
            );
            while (is_sure is null)
                yield return null;
            if (!is_sure.Value)
                continue;
            on_answer(true);
            yield break;
        }
        on_answer(false);
    }

    /// <summary>After a refusal the player is asked again: the road would go on as if he had seen the first race.</summary>
    private IEnumerator SkipTutorial(Action on_over)
    {
        HTTPConnection call = m_scene_object.HTTPRequest(
            Api.TutorialSkip,
            new() { tutorialIds = [RACE_INTRODUCTION_1, RACE_INTRODUCTION_2] }
        );
        yield return call;
        if (call.IsSuccess)
        {
            MenuTutorialManager.ResetTutorial();
            EndRace();
        }
        // Without this call ShowTutorial asks again. It is also made when an error board or an
        // error transition has taken over, so that no new question comes up beneath it.
        if (call.IsSuccess || ExceptionBoardHolder.HasError || ErrorTransition.IsInProgress)
            on_over();
    }

    private IEnumerator SayGoodbye()
    {
        FadeTrigger fade = NewFade();
        fade.Start();
        // Say looks at the fade's state itself, so this fade has to be over before the epilogue
        // begins.
        while (!fade.IsEnd)
            yield return null;
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Tutrial);
        yield return Say(MessageType.EPILOGUE);
    }
}

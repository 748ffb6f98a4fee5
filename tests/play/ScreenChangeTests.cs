/*
 * Plays changes of screen in a whole game and checks what the player sees and can touch in
 * between. Each test starts its own RunningGame, whose frames run only when the test asks, so a
 * state that lasts a few frames can be asserted. The picture that covers a change is read from the
 * images under StandingPicture, found even while inactive.
 */
using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;

namespace Tavrin.Tests.Play;

public sealed class ScreenChangeTests
{
    [Fact]
    public void The_old_screen_stands_until_the_new_one_is_ready_and_then_fades()
    {
        using var game = new RunningGame(draws: true, 270, 480);
        game.App.Drawing.SkipsFrames = true;
        game.LogInWithMachine();
        Footer.ChangeScene("itemlist");
        game.FramesUntil(() => IsReady(SceneID.Inventory));
        game.Wait(60);

        RawImage old = StandingPicture.Instance!.GetComponentInChildren<RawImage>(includeInactive: true)!;
        Footer.ChangeScene("exchange_shop");
        // FramesUntil asserts its condition at the end, so the test fails here if the picture
        // isn't up within 600 frames.
        game.FramesUntil(() => old.Enabled, 600);
        Assert.False(IsReady(SceneID.ExchangeShopTop));
        // Readiness is asked again after each single frame, so one frame with the picture missing
        // or half faded fails the test.
        while (!IsReady(SceneID.ExchangeShopTop))
        {
            Assert.Equal((true, 1f), (old.Enabled, old.Alpha));
            game.Wait(1);
        }
        game.FramesUntil(() => !old.Enabled, 60); // its pictures have come meanwhile

        // So it is with a part of a screen.
        bool? was_covered = null;
        // Null means the callback hasn't run; true or false is what it found when it did.
        StandingPicture.Over(() => was_covered = old.Enabled);
        game.FramesUntil(() => was_covered is not null, 10);
        Assert.True(was_covered);
        game.FramesUntil(() => !old.Enabled, 60);

        // A screen that shows something by itself takes no touches, but is seen.
        Footer.ChangeScene("itemlist");
        game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.Inventory) && TouchCover.Instance is { IsSceneAwaited: false });
        TouchCover.Instance!.ActivateSceneSetUpCover(SceneID.Inventory, is_awaited: false);
        game.Wait(20);
        Assert.False(old.Enabled);

        static bool IsReady(SceneID scene) =>
            SceneStock.IsActiveScene(scene) && !SceneStock.IsClosingScene && TouchCover.Instance is { IsSceneSetUpLocked: false };
    }

    [Fact]
    public void A_page_over_home_turns_into_home_when_its_arrow_closes_it()
    {
        using var game = new RunningGame(draws: true, 270, 480);
        game.App.Drawing.SkipsFrames = true;
        ContactSheets.Prepare(game, "middle");
        // Heights count from the bottom of a canvas 1920 high. In this window a unit is 0.25
        // pixels, so 1685 gives y = (1920 - 1685) * 0.25 = 58.75, and x is 17.5.
        foreach ((string page, float height) in ((string, float)[])[("Missions", 1685), ("To do", 1853), ("Options", 1685)])
        {
            Assert.Equal("", ContactSheets.Walk(game, "pitbox|" + page));
            // Taken before the touch, as game.Scene follows the active scene and would name
            // another one afterwards.
            SceneID over = game.Scene.SceneID;
            Vector2 arrow = new Vector2(70, 1920 - height) * game.Unit;
            // Touched by hand: game.Touch runs 30 frames after the release, and the old picture
            // must be looked at as soon as the page has gone.
            game.App.Input.Touch(0, arrow, TouchPhase.Began);
            game.Wait(5);
            game.App.Input.Touch(0, arrow, TouchPhase.Ended);
            game.FramesUntil(() => !SceneStock.Contains(over), 60);
            Assert.True(StandingPicture.IsOldSeen, page);
        }
    }

    [Fact]
    public void What_a_closed_fade_hides_takes_no_touches()
    {
        using var game = new RunningGame();
        ContactSheets.Prepare(game, "fresh");
        Footer.ChangeScene("exchange_shop");
        game.Come(SceneID.ExchangeShopTop);
        game.Scene.FadeScene(SceneID.Inventory);
        Image dark = StandingPicture.Instance!.GetComponentInChildren<Image>(includeInactive: true)!;
        game.FramesUntil(() => dark.Enabled);
        int touchable = 0;
        // Counts the frames in which Home could be touched while the image is opaque, and ends at
        // the first frame with alpha below 1.
        for (; dark.Alpha >= 1; game.Wait(1))
            touchable += ScreenSearch.FindTouchable(game.App, "Home") is null ? 0 : 1;
        Assert.InRange(touchable, 0, 1); // as it begins to open
    }

    [Fact]
    public void A_talk_with_nothing_to_tell_goes_by_itself()
    {
        using var game = new RunningGame();
        ContactSheets.Prepare(game, "fresh");
        Footer.ChangeScene("exchange_shop");
        game.Come(SceneID.ExchangeShopTop);
        SceneRequest talk = SceneStock.GetActiveSceneObject()!.OpenScene(SceneID.Talk, new TalkScene.Arg());
        // The talk must first have opened, else the next wait would be met before it had even
        // come.
        game.FramesUntil(() => talk.isDone);
        game.FramesUntil(static () => !SceneStock.Contains(SceneID.Talk), 120);
    }

    [Fact]
    public void A_machine_that_was_looked_at_over_a_card_can_be_closed_when_the_card_has_gone()
    {
        using var game = new RunningGame();
        ContactSheets.Prepare(game, "fresh");
        Footer.ChangeScene("exchange_shop");
        game.Come(SceneID.ExchangeShopTop);
        MenuProfileCard.OpenSceneMyProfile(null);
        game.Tap("Details");
        game.Wait(60);
        Footer.ChangeScene("itemlist");
        // The card must have gone too, since the point is to close the machine without the screen
        // it was opened from.
        game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.Inventory) && !SceneStock.Contains(SceneID.ProfileCard));
        game.Tap("m_obj_close");
        Assert.Empty(DialogRoot.GetInstance!.Transform.Children);
    }
}

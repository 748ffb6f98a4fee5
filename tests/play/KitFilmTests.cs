/*
 * Plays the scene in which a kit is put together, alone and as part of the way from the kit
 * selection back to the garage. It checks that the callback comes, how long the film takes, that
 * its sounds end, and which machine and kits stand in the garage afterwards. Progress is read from
 * SceneStock and the user tables, so the tests run frames until a state is reached before they
 * compare anything.
 */
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Protocol.Definitions;

namespace Tavrin.Tests.Play;

public sealed class KitFilmTests(RunningGame game) : IClassFixture<RunningGame>
{
    [Theory, InlineData(20113000), InlineData(20102700)]
    public void A_kit_is_put_together_and_the_screen_goes_on(int kit)
    {
        // Keeps the state from before the film, which must be the same afterwards whether the race
        // bundles were loaded or not.
        bool is_finished = false,
            did_races_load = RaceAssetBundleAdapter.IsInitialized; // the garage may stand below
        SoundRecording sounds = game.Listen();
        OpenKitDemoScene.OpenScene(kit, () => is_finished = true);
        // Time is taken only once the model is there, so loading doesn't count towards the film's
        // length.
        game.FramesUntil(() => SceneStock.GetSceneObject(SceneID.OpenKitDemo)?.GetComponentInChildren<OpenKitModel>() is not null);
        double begun = game.App.Clock.Time;
        game.FramesUntil(() => is_finished);
        Assert.InRange(game.App.Clock.Time - begun, 5, 9); // three cuts
        Assert.Equal(did_races_load, RaceAssetBundleAdapter.IsInitialized);

        // Four more seconds let the last sounds run out. A cue that still has no end by then,
        // other than music, is one that nobody stopped.
        double end = game.App.Clock.Time + 4;
        game.FramesUntil(() => game.App.Clock.Time > end);
        Assert.Contains(sounds.Cues, cue => cue.Name == "BoxingStaging_Assemble");
        Assert.DoesNotContain(sounds.Cues, cue => cue.End is null && cue.Category != "music"); // the workbench is quiet again
    }

    [Fact]
    public void A_kit_without_a_film_goes_on_at_once()
    {
        bool is_finished = false;
        OpenKitDemoScene.OpenScene(20199900, () => is_finished = true);
        game.FramesUntil(() => is_finished);
    }

    /// <summary>Boxed parts lie between the kits, and several kits of one kind count as one entry.</summary>
    [Fact]
    public void The_kit_that_stands_at_home_is_built_and_stands_there_afterwards()
    {
        const int FLOUNDER = 20102200,
            BOLLARD = 20102700,
            MOTOR = 23100200;
        game.LogInWithMachine();
        game.Teach(20_000);
        game.SkipLessons();
        game.SkipLessons(Tutorial.MACHINE_SPACE_1_OPEN, Tutorial.UPDATE_USER_NAME);
        // Three kits of two kinds, and a motor that must not take a place among them.
        game.Give((MOTOR, 1), (FLOUNDER, 2), (BOLLARD, 1));
        UserDataHolder.ItemListUnopenedParts.Synchronize();
        UserDataHolder.MachineList.Synchronize();
        game.FramesUntil(AreTablesThere);
        int machines = MenuUtility.GetMachineCount();
        // Unopened kits follow the owned machines, so with one machine they stand at 1, 2 and 3.
        // First throws if the BOLLARD is at none of these places.
        int place = Enumerable.Range(0, 3).First(place => PitBoxScene.KitOf(machines + place)!.itemId == BOLLARD);
        MenuPitboxSelectKit.ChangeScene(MenuPitboxSelectKit.SceneType.PitboxBuildKit, place);
        int frames_of_the_box = 0;
        game.FramesUntil(() =>
        {
            if (SceneStock.Contains(SceneID.SelectKit) && !TouchCover.Instance!.IsSceneAwaited)
                frames_of_the_box++;
            return SceneStock.Contains(SceneID.OpenKitDemo);
        });
        Assert.InRange(frames_of_the_box, 20, 60); // the screen before would stand over it while a screen is awaited
        game.FramesUntil(static () => SceneStock.Contains(SceneID.Pitbox) && !SceneStock.IsLoadingScene && AreTablesThere());
        // The new machine takes the place behind the old ones, and places count from zero: with
        // one machine before, there are now two and the selected index is 1.
        Assert.Equal((machines + 1, machines), (MenuUtility.GetMachineCount(), MenuUtility.SelectMachineSlotIndex));
        MenuUtility.SelectMachineSlotIndex = 0; // other players begin with the first
        // The built kit is used up and the machines are one more, so the two left over begin at
        // machines + 1 and nothing follows them.
        Assert.Equal([FLOUNDER, FLOUNDER], [PitBoxScene.KitOf(machines + 1)!.itemId, PitBoxScene.KitOf(machines + 2)!.itemId]);
        Assert.Null(PitBoxScene.KitOf(machines + 3));

        static bool AreTablesThere() =>
            UserDataHolder.ItemListUnopenedParts.IsSynchronized() && UserDataHolder.MachineList.IsSynchronized();
    }
}

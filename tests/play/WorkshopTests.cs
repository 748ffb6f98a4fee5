/*
 * Plays the workshop of a running game by touching what is on the screen, then checks the words,
 * scenes and kept choices that follow. xUnit builds the class anew for each test, so each one
 * starts from the "rich" game that the constructor prepares and ends it in Dispose. The tests walk
 * in through Enter, go on with Tap and Touch, and wait with See or Await before the next step.
 * Where the server must know something that the client doesn't yet, they change it through
 * OnServer or refuse a request.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Server;

namespace Tavrin.Tests.Play;

/// <summary>What the workshop does with parts, by touches from its door to the changed part.</summary>
public sealed class WorkshopTests : IDisposable
{
    /// <summary>
    /// The same object name is touched on several screens, so which part is meant depends on the
    /// screen that the step before has opened.
    /// </summary>
    private const string PART = "m_obj_icon";
    private readonly RunningGame m_game = new();

    public WorkshopTests()
    {
        ContactSheets.Prepare(m_game, "rich");
        m_game.SkipLessons();
        // Home has told of the first steps that this player has done; else a screen would lead there.
        MenuMissionManager.ForgetFirstSteps();
    }

    public void Dispose() => m_game.Dispose();

    /// <summary>
    /// Touches the names strictly in the order given; each one has to be found on the screen that
    /// the touch before it has led to.
    /// </summary>
    private void Tap(params string[] road) => Array.ForEach(road, m_game.Tap);

    /// <summary>Words that lie on a plate and let touches through to it.</summary>
    private void Touch(string words)
    {
        // Looks the label up afresh at each call, by its exact text and only among active ones, so
        // it gives null until the screen has built it.
        Label? Find() =>
            m_game.Scene.GetComponentsInChildren<Label>().FirstOrDefault(label => label.IsActiveAndEnabled && label.Text == words);
        m_game.FramesUntil(() => Find() is not null);
        m_game.Wait(60);
        // The label is searched again after the wait, so the touch lands where it lies now and not
        // where it first appeared.
        m_game.Touch(m_game.App.Interface.ScreenPlace(Find()!.RectTransform!).Center);
    }

    /// <summary>
    /// Also called in the middle of a test, to get from the end of one piece of work back to the
    /// top before the next begins.
    /// </summary>
    private void Enter()
    {
        Footer.ChangeScene("workshop");
        m_game.Come(SceneID.WorkshopTop);
    }

    /// <summary>
    /// Both conditions are needed: a scene can already be the active one while a load is still
    /// under way.
    /// </summary>
    private void Await(SceneID scene) => m_game.FramesUntil(() => SceneStock.IsActiveScene(scene) && !SceneStock.IsLoadingScene);

    [Fact]
    public void A_skill_is_passed_on_a_build_transplanted_and_a_skill_woken()
    {
        Enter();
        Tap("Pass on a skill", PART, "Select body", "m_item_rate", "Select slot");
        Tap(PART, "Pass on");
        m_game.See("The old main skill will be lost.");
        Tap("Pass on");
        m_game.See("The skill is passed on");
        Tap("OK");
        Await(SceneID.WorkshopTraditionMain);
        m_game.See("Main skill passed on");
        m_game.Wait(60);
        Tap("m_image_staff"); // who knows only one line goes on saying it
        m_game.Wait(60);
        MenuSituationMessage bubble = MenuWorkshopMechanic.GetFacade()!.GetComponentInChildren<MenuSituationMessage>()!;
        // The words can't show that the bubble came again, as they may be the same as before; the
        // state of its animation can.
        Assert.True(bubble.GetComponent<Engine.Animator>()!.GetState().IsName("ShopMessage_In"));

        Enter();
        Tap("Transplant", "Select", PART, "Select part");
        m_game.See("Body skills were passed on to it.");
        Tap("OK");
        Await(SceneID.WorkshopTransplantMain);
        // Opens the choice of the source through the button's handler, not by a touch. The scene
        // must have arrived, else there is no component to call.
        m_game.Scene.GetComponentInChildren<MenuWorkshopTransplantMain>()!.OnClickedButtonSelectConsumeItem();
        Await(SceneID.WorkshopSelectItem);
        Tap(PART, "Select source", "Transplant");
        m_game.See("The source body will be used up.");
        Tap("Transplant");
        // One more question comes when the source happens to have the higher style.
        RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.IsShown(m_game.App, "The transplant is done."));
        Tap("OK");
        Await(SceneID.WorkshopTransplantMain);

        Enter();
        Tap("Awakening", PART, "Select part", "m_image_plate", "Awaken");
        Touch("First light");
        m_game.See("(max +7.9%)");
        Touch("Open sail");
        Tap("Sections");
        m_game.See("The skill works on these sections.");
        Tap("OK", "Select skill");
        m_game.See("Awaken this skill?");
        Tap("OK");
        m_game.See("AWAKENED");
        Tap("OK");
        Await(SceneID.WorkshopAwakeningMain);
        Touch("Open sail");
        Tap("Strengthen", PART, "Strengthen");
        m_game.See("Strengthen this skill with");
        Tap("OK");
        m_game.See("Skill level 1 to 2");
        Tap("OK");

        const int foil = 89900200;
        // Pays exactly what is held, so nothing is left and strengthening has to lead to the shop.
        m_game.OnServer(static owner => owner.Ledger.Pay(foil, owner.Ledger.Held(foil)));
        // The server changed the amount without an answer to the client, so the kept list is
        // marked old and fetched before the next touch; otherwise the client would still count the
        // foil it had.
        MenuUtility.SetDirty(foil);
        UserDataHolder.ItemListCustomizeItem.Synchronize();
        m_game.FramesUntil(UserDataHolder.ItemListCustomizeItem.IsSynchronized);
        for (int visit = 0; visit < 2; visit++) // what was chosen is still there afterwards
        {
            // Only the first visit chooses the part. On the second, "Strengthen" can work only if
            // the choice has outlived the trip to the shop.
            if (visit == 0)
                Tap(PART);
            Tap("Strengthen", "OK");
            Await(SceneID.Shop);
            Tap("m_obj_back_mode_button_back");
            Await(SceneID.WorkshopSelectItem);
        }
    }

    [Fact]
    public void The_way_back_leads_home_to_the_machine()
    {
        Enter();
        m_game.Scene.GetComponentInChildren<MenuWorkshopTop>()!.OnClickedButtonClose();
        m_game.Come(SceneID.Pitbox);
        // The scene arrives before its machine is built. Each missing link gives null, so the wait
        // goes on until the chassis is there.
        m_game.FramesUntil(static () => PitBoxScene.GetFacade()?.ModelMachine?.SettingBuilder?.GetChassisObject() is not null);
    }

    [Fact]
    public void Who_tunes_for_a_race_finds_the_way_back_to_it_after_a_visit_to_the_shop()
    {
        const string BACK = "m_obj_back_mode_button_back";
        // The race's choice of machine is handed over as the previous scene, and has to survive
        // the whole detour.
        MenuTuneUpSetting.ChangeScene(manager: null, prev_scene_id: (int)SceneID.PvpRaceSelectMachine);
        m_game.Come(SceneID.TuneUpSetting);
        MenuTuneUpSettingList.ChangeScene(MenuPitboxMachineSlot.GetFacade()!.Manager, Protocol.Definitions.PositionId.MOTOR);
        m_game.Come(SceneID.TuneUpSettingList);
        Tap("Awaken", "m_image_plate", "Awaken");
        Touch("Straight talk");
        Tap("Select skill", "OK");
        // Lists the way back in order, starting at the shop. Five scenes are awaited but only four
        // are left by the back button, as the walk ends on the tuning screen.
        foreach (
            SceneID next in (SceneID[])
                [
                    SceneID.Shop,
                    SceneID.WorkshopAwakeningSelectSkill,
                    SceneID.WorkshopAwakeningMain,
                    SceneID.TuneUpSettingList,
                    SceneID.TuneUpSetting,
                ]
        )
        {
            Await(next);
            m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, BACK) is not null);
            if (next != SceneID.TuneUpSetting)
                Tap(BACK);
        }
    }

    [Fact]
    public void After_a_refusal_the_list_shows_what_another_device_has_left()
    {
        Enter();
        Tap("Pass on a skill", PART, "Select body", "m_item_rate", "Select slot", PART, "Pass on");
        m_game.See("The old main skill will be lost.");
        // Refused only once the question is on the screen, so that everything up to there is
        // answered as usual.
        m_game.Refuse(static path => path == "tradition/execute");
        UserDataHolder.SetDirtyAll(); // as the new login does
        Tap("Pass on", "OK");
        m_game.FramesUntil(static () => !UserDataHolder.ItemListParts.NeedsSynchronize(), 3000);
        Await(SceneID.WorkshopSelectItem);
        m_game.See("Chance");
    }

    [Fact]
    public void A_part_that_another_device_has_used_up_is_no_longer_chosen()
    {
        Enter();
        Tap("Transplant", "Select", PART, "Select part");
        Await(SceneID.WorkshopTransplantMain);
        m_game.Scene.GetComponentInChildren<MenuWorkshopTransplantMain>()!.OnClickedButtonSelectConsumeItem();
        Await(SceneID.WorkshopSelectItem);
        Tap(PART, "Select source", "Transplant");
        m_game.See("The source body will be used up.");
        m_game.OnServer(static request =>
        {
            PartBox parts = request.Service<PartBox>();
            // Copied into an array first, as deleting changes the stock that is being walked
            // through. Bound parts stay.
            foreach (PartDocument part in parts.Loose.Where(part => !parts.IsBound(part)).ToArray())
                request.Store.Delete(part);
        });
        Tap("Transplant");
        RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.IsShown(m_game.App, "This item isn't there any more."));
        Tap("OK");
        // Both places must ask for a choice again, the part to improve as well as the source,
        // since both are gone.
        m_game.See("Choose the part to improve");
        m_game.See("Choose the part to use up");
    }

    [Fact]
    public void Who_opens_a_body_and_thinks_again_finds_the_choice_as_it_is_now()
    {
        Enter();
        // The road ends with "Cancel", so a body has been opened but nothing was passed on. The
        // list must then be drawn from what is held now, without an entry that counts none.
        Tap("Pass on a skill", PART, "Select body", "m_item_rate", "Select slot", "Wrapped", PART, "Pass on", "OK", "Cancel");
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, "Chance") is not null);
        Assert.False(ScreenSearch.IsShown(m_game.App, "x0"));
    }
}

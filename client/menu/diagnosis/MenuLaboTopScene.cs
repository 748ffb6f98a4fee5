/*
 * Runs the laboratory's main screen: the machine on the table, the cards owned against the price
 * of a measurement, and a character who talks. Gather reads the arguments and lists what must be
 * loaded, waiting for the machine slot's panel where there is one; Setup then fills the labels and
 * takes that panel over. The slot belongs to the pitbox manager, so on finishing the panel is
 * given back through LaboRoom. On the way to the shop or to AR the same manager travels along in a
 * new SceneArgs, whose flags decide how the screen opens next time.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Diagnose;

namespace Tavrin.Client.Menu;

/// <summary>The laboratory: for a card Okko measures the machine on the table. Earlier results are opened from here.</summary>
[SceneBehaviour]
public sealed partial class MenuLaboTopScene : MenuScreen
{
    /// <param name="IsTransitFromHome">The player comes anew, not back.</param>
    /// <param name="IsRebuild">Something else than the slot's machine may stand on the table.</param>
    public sealed record SceneArgs(
        MenuPitboxManager? PitboxManager = null,
        bool IsTransitFromHome = false,
        bool IsRebuild = false,
        bool IsOpenPreview = false
    );

    /// <summary>Belongs behind the machine, which stands behind this screen.</summary>
    [SceneData]
    private RectTransform m_obj_slot_bg = null!;

    [SceneData]
    private Image m_image_bg = null!,
        m_image_character = null!;

    [SceneData]
    private Image[] m_image_ticket = [];

    [SceneData]
    private Label m_text_cost = null!,
        m_text_ticket_count = null!,
        m_text_history_count = null!;

    [SceneData]
    private AdventurePlayer m_talk_player = null!;

    private readonly MenuLaboHistoryDialog m_history_dialog = new();
    /// <summary>
    /// Set in Gather; OnUpdate, TakePanel and both transits rely on it.
    /// </summary>
    private MenuPitboxManager m_pitbox_manager = null!;
    private SceneArgs m_args = null!;

    private static int getTicketCount() => UserDataHolder.ItemListConsumeItem.GetItemQuantity(DIAGNOSE_CONSUME_ITEM_ID);

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Opened without SceneArgs, the screen counts as newly entered, although the record's own
        // default for IsTransitFromHome is false. A caller that does pass SceneArgs gets the
        // greeting for a return unless it sets the flag.
        m_args = arg.FirstOrDefault() as SceneArgs ?? new SceneArgs(IsTransitFromHome: true);
        m_pitbox_manager = LaboRoom.FindManager(m_args.PitboxManager, m_scene_object);
        foreach (Image ticket in m_image_ticket)
            MenuUtility.LoadConsumeIconSprite(ticket, DIAGNOSE_CONSUME_ITEM_ID);
        MenuUtility.LoadCharacterSprite(m_image_character, "okko-explain");
        LaboRoom.RequestLaboBG(m_scene_object, m_image_bg);
        m_scene_object.OnFinished.AddListener(OnFinished);
        m_scene_object.OnBack.AddListener(() => m_talk_player.Enabled = false); // nobody talks behind the full view
        m_scene_object.OnFront.AddListener(() => m_talk_player.Enabled = true);
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListParts, UserDataHolder.ItemListConsumeItem);
        needs.Answer((Action done) => MenuUtility.SetupPartsInstanceIdRentalBody(m_scene_object, done));
        needs.Answer(requestDiagnoseHistory);
        // A manager handed over by an earlier screen may still hold its slot, and a second one
        // must not be added.
        if (m_pitbox_manager.MachineSlot == null)
            needs.Scene(MenuPitboxMachineSlot.AddScene(m_pitbox_manager));
        // Queued with Then, since the slot scene requested above has to exist before its panel can
        // be asked. A missing panel also passes the test, so it can't block the opening; Setup
        // checks for null for that reason.
        needs.Then(() => needs.Until(static () => MenuPitboxMachineSlot.GetFacade() is not { FlagSetup: false }));
        // Comes after the wait for the panel. The callback ignores its argument and just reports
        // done, so the screen opens whatever the change gave.
        if (m_args.IsRebuild)
            needs.Then(() => needs.Answer((Action done) => m_pitbox_manager.ChangeMachineSlot(_ => done(), with_machine_shadow: false)));
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine) { flag_esc_home = true });
    }

    private void OnFinished(object? _)
    {
        // Gets the same handler that TakePanel passed to LaboRoom, so the two calls have to be
        // changed together.
        LaboRoom.LeavePanel(m_pitbox_manager, beginTransitToAr);
        m_history_dialog.CloseDialog();
    }

    protected override void OnDestroyed() => Destroy(m_obj_slot_bg.OrNull()?.GameObject);

    /// <summary>
    /// Repeated on each update, so a shadow that appears later, for instance with an exchanged
    /// machine, is hidden as well.
    /// </summary>
    protected override void OnUpdate() => LaboRoom.HideShadow(m_pitbox_manager);

    protected override void Setup()
    {
        setTicketCount();
        LaboRoom.StandBehind(m_scene_object, m_obj_slot_bg);
        if (MenuPitboxMachineSlot.GetFacade() is { } panel)
            TakePanel(panel);
        setupSituationText(m_args.IsTransitFromHome ? SITUATION_TRANSITION : SITUATION_TRANSITION_BACK);
        // Comes last, so that a lesson starts on a filled screen with the panel in place.
        executeTutorial();
    }

    private void TakePanel(MenuPitboxMachineSlot panel)
    {
        panel.SceneObject.IsFrontOf = SceneID.BackGround;
        LaboRoom.TakePanel(panel, beginTransitToAr);
        panel.SetActiveArrow(true);
        panel.ChangePartsSceneType(MenuStatusMain.SceneType.OtherDetail);
        // Camera and machine are both set to the chassis position; changing only one would leave
        // the view and the rotation at odds.
        m_pitbox_manager.ModelMachine.OrNull()?.GetComponent<PreviewCamera>()?.ResetCameraTuneUp(PositionId.CHASSIS);
        panel.SetMachineRotation(PositionId.CHASSIS);
        panel.UpdateView();
        // Set by beginTransitToAr, so that who left for AR finds the preview open again.
        if (m_args.IsOpenPreview)
            panel.OnClickedButtonPreview();
        panel.StartAnimation();
    }

    /// <summary>
    /// Runs in Setup and once more when a lesson is cleared. The price is coloured only when the
    /// cards fall short: at a price of 3, a count of 2 colours it and a count of 3 doesn't.
    /// </summary>
    private void setTicketCount()
    {
        int count = getTicketCount();
        m_text_ticket_count.Text = count.ToCommaString();
        m_text_cost.Text = MenuUtility.GetColorText(
            DIAGNOSE_CONSUME_ITEM_QUANTITY.ToString(),
            count < DIAGNOSE_CONSUME_ITEM_QUANTITY ? MenuUtility.MISSING_COLOR : null
        );
    }

    /// <summary>He doesn't say the same twice in a row.</summary>
    private static string s_last_line = "";

    /// <summary>
    /// Picks a line by weight: each row is repeated as often as its rate says, so rates of 3 and 1
    /// make four lots and the first line comes up three times in four. A rate of 0 or less takes a
    /// row out. The last line is static and so outlives the screen; if it is the only one for the
    /// situation, no lots remain and nothing new is said.
    /// </summary>
    private void setupSituationText(int situation)
    {
        DiagnoseSituationMaster[] lots =
        [
            .. (MasterDataHolder.DiagnoseSituation?.Rows ?? [])
                .Where(row => row.situationId == situation && row.textId != s_last_line)
                .SelectMany(static row => Enumerable.Repeat(row, Math.Max(0, row.rate))),
        ];
        if (lots.Length > 0)
            m_talk_player.Begin(s_last_line = lots[MathUtility.Random.Next(lots.Length)].textId);
    }

    /// <summary>A lesson may hand out cards.</summary>
    private void executeTutorial() =>
        MenuTutorialManager.ExecuteTutorial(
            (_, _, _, _) =>
                MenuTutorialManager.ClearTutorial(is_cleared =>
                {
                    // The answer may arrive after the player has left, when the labels are gone.
                    if (!is_cleared || IsDestroyed)
                        return;
                    // Marked as outdated before the fetch, so that the list is asked for again and
                    // the count includes cards just handed out.
                    UserDataHolder.ItemListConsumeItem.SetDirty();
                    Fetch(static needs => needs.Table(UserDataHolder.ItemListConsumeItem), setTicketCount);
                })
        );

    public void onSelect_AddTicket()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        executeTransitToShop();
    }

    public void onClick_Help() => LaboRoom.OpenHelp(m_scene_object);

    /// <summary>
    /// The manager goes along so that its slot can be used again, and IsRebuild has Gather set up
    /// the machine anew on return. IsTransitFromHome stays false, which picks the greeting for a
    /// return.
    /// </summary>
    private void executeTransitToShop() =>
        MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Labo, new SceneArgs(m_pitbox_manager, IsRebuild: true));

    private void beginTransitToAr(MenuPitboxPreview? preview, MachineSetting setting) =>
        MenuPitboxPreview.OnClickedButtonArDefault(
            preview,
            setting,
            ARScene.OpenType.LaboTop,
            new SceneArgs(m_pitbox_manager, IsOpenPreview: true)
        );
}

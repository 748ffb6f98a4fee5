using System.Collections;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Diagnose;

namespace Tavrin.Client.Menu;

/// <summary>The laboratory: for a card Okko measures the machine on the table. Earlier results are opened from here.</summary>
[SceneBehaviour]
public sealed partial class MenuLaboTopScene : Component
{
    /// <param name="IsTransitFromHome">The player comes anew, not back.</param>
    /// <param name="IsRebuild">Something else than the slot's machine may stand on the table.</param>
    public sealed record SceneArgs(MenuPitboxManager? PitboxManager = null, bool IsTransitFromHome = false, bool IsRebuild = false,
        bool IsOpenPreview = false);

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Image m_image_bg = null!, m_image_character = null!;
    [SceneData] private Image[] m_image_ticket = [];
    [SceneData] private Label m_text_cost = null!, m_text_ticket_count = null!, m_text_history_count = null!;
    [SceneData] private AdventurePlayer m_talk_player = null!;

    private readonly MenuLaboHistoryDialog m_history_dialog = new();
    private SceneObject m_scene_object = null!;
    private MenuPitboxManager m_pitbox_manager = null!;
    private TouchCoverScope? m_touch_cover;

    private static int getTicketCount() => UserDataHolder.ItemListConsumeItem.GetItemQuantity(DIAGNOSE_CONSUME_ITEM_ID);

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        SceneArgs args = arg.FirstOrDefault() as SceneArgs ?? new SceneArgs(IsTransitFromHome: true);
        m_pitbox_manager = LaboRoom.FindManager(args.PitboxManager, scene_obj);
        m_touch_cover = new TouchCoverScope(SceneID.LaboTop);
        m_text_cost.Text = DIAGNOSE_CONSUME_ITEM_QUANTITY.ToString();
        foreach (Image ticket in m_image_ticket) MenuUtility.LoadConsumeIconSprite(ticket, DIAGNOSE_CONSUME_ITEM_ID);
        MenuUtility.LoadCharacterSprite(m_image_character, "okko-explain");
        LaboRoom.RequestLaboBG(scene_obj, m_image_bg);
        scene_obj.OnFinished.AddListener(OnFinished);
        StartRoutine(update_Initialize(args));
    }

    private void OnFinished(object? _)
    {
        m_touch_cover?.Dispose();
        LaboRoom.LeavePanel(m_pitbox_manager, beginTransitToAr);
        m_history_dialog.CloseDialog();
    }

    protected override void OnUpdate() => LaboRoom.HideShadow(m_pitbox_manager);

    private IEnumerator update_Initialize(SceneArgs args)
    {
        UserDataBase[] tables = [UserDataHolder.MachineList, UserDataHolder.ItemListParts, UserDataHolder.ItemListConsumeItem];
        SceneRequest? footer = Footer.AddScene(), table_scene = m_pitbox_manager.MachineSlot == null
            ? MenuPitboxMachineSlot.AddScene(m_pitbox_manager) : null;
        requestDiagnoseHistory();
        yield return MenuUtility.Until(done => MenuUtility.SetupPartsInstanceIdRentalBody(m_scene_object, done));
        var needs = new Needs(m_scene_object);
        needs.Table(tables);
        needs.Scene(footer);
        needs.Scene(table_scene);
        yield return needs.Wait();
        if (needs.HasFailed) yield break;
        setTicketCount();
        Footer.GetFacade()?.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine) { flag_esc_home = true });
        if (SceneStock.GetSceneObject(SceneID.Footer) is { } bar) bar.IsFrontOf = SceneID.PitboxMachineSlot;
        if (MenuPitboxMachineSlot.GetFacade() is { } panel) yield return SetUpPanel(panel, args);

        m_obj_base.SetActive(true);
        setupSituationText(args.IsTransitFromHome ? SITUATION_TRANSITION : SITUATION_TRANSITION_BACK);
        m_touch_cover?.Dispose();
        executeTutorial();
    }

    private IEnumerator SetUpPanel(MenuPitboxMachineSlot panel, SceneArgs args)
    {
        panel.SceneObject.IsFrontOf = SceneID.LaboTop;
        while (!panel.FlagSetup) yield return null;
        LaboRoom.TakePanel(panel, beginTransitToAr);
        panel.SetActiveArrow(true);
        panel.ChangePartsSceneType(MenuStatusMain.SceneType.OtherDetail);
        m_pitbox_manager.ModelMachine.OrNull()?.GetComponent<PreviewCamera>()?.ResetCameraTuneUp(PositionId.CHASSIS);
        panel.SetMachineRotation(PositionId.CHASSIS);
        if (args.IsRebuild) yield return MenuUtility.Until(done => m_pitbox_manager.ChangeMachineSlot(_ => done(), false));
        panel.UpdateView();
        if (args.IsOpenPreview) panel.OnClickedButtonPreview();
        panel.StartAnimation();
    }

    private void setTicketCount() => m_text_ticket_count.Text = getTicketCount().ToString();

    private void setupSituationText(int situation)
    {
        DiagnoseSituationMaster[] lots = [.. (MasterDataHolder.DiagnoseSituation?.Rows ?? []).Where(row => row.situationId == situation)
            .SelectMany(static row => Enumerable.Repeat(row, Math.Max(0, row.rate)))];
        if (lots.Length > 0) m_talk_player.Begin(lots[Random.Shared.Next(lots.Length)].textId);
    }

    /// <summary>A lesson may hand out cards.</summary>
    private void executeTutorial() => MenuTutorialManager.ExecuteTutorial((_, _, _, _) => MenuTutorialManager.ClearTutorial(is_cleared =>
    {
        if (is_cleared && !IsDestroyed) StartRoutine(procSynclronizeItemListConsumeItem());
    }));

    private IEnumerator procSynclronizeItemListConsumeItem()
    {
        var needs = new Needs(null);
        UserDataHolder.ItemListConsumeItem.SetDirty();
        needs.Table(UserDataHolder.ItemListConsumeItem);
        yield return needs.Wait();
        setTicketCount();
    }

    public void onSelect_AddTicket()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        executeTransitToShop();
    }

    public void onClick_Help() => LaboRoom.OpenHelp(m_scene_object);

    private void executeTransitToShop() => MenuShopTop.ChangeScene(null, MenuShopTop.ShopType.Labo,
        new SceneArgs(m_pitbox_manager, IsRebuild: true));

    private void beginTransitToAr(MenuPitboxPreview? preview, MachineSetting setting) =>
        MenuPitboxPreview.OnClickedButtonArDefault(preview, setting, ARScene.OpenType.LaboTop,
        new SceneArgs(m_pitbox_manager, IsOpenPreview: true));
}

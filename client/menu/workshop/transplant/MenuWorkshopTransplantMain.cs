/*
 * Lets the player pick a part to keep and a part to use up, and starts the transplant once both
 * are there. Setup draws the plates and the footer from m_select_info, which is also handed to the
 * selection screen, the dialog and the result. The plates lead to the selection screen or to a
 * detail panel that both share. OnClickedButtonDecide opens the dialog, whose callback goes on to
 * the result or, when nothing was done, back through Setup. Setup must therefore bear being run
 * more than once.
 */
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>Two parts of one kind: one stays and takes over what the other has become.</summary>
[SceneBehaviour]
public sealed class MenuWorkshopTransplantMain : WorkshopScreen
{
    /// <summary>
    /// The first two values index m_item_plate_list, so the plates in the scene have to stand in
    /// this order.
    /// </summary>
    public enum IconIndexType
    {
        BaseParts,
        ConsumeParts,
        Num,
        Invalid = -1,
    }

    private const int SITUATION = 11,
        BASE_CHOSEN = 81,
        BOTH_CHOSEN = 82,
        BUTTON_BASE = 60001,
        BUTTON_CONSUME = 60002,
        TAB_OF_BASE = 0,
        TAB_OF_SOURCE = 2;

    [SceneData]
    private RectTransform m_obj_info = null!;

    [SceneData]
    private MenuWorkshopItemPlate[] m_item_plate_list = [];
    private MenuStatusMain? m_status;

    /// <summary>
    /// A panel that exists may still be hidden, so its object has to be active as well.
    /// </summary>
    private protected override bool CoversMechanic => m_status.OrNull() is { GameObject.ActiveSelf: true };

    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, SelectInfo? select_info) =>
        Change(SceneID.WorkshopTransplantMain, new() { Manager = manager, Selection = select_info });

    private protected override bool NeedsBuffs => true; // they go along
    private protected override Footer.ChangeSelectInfo FooterInfo =>
        new(Footer.TopModeButtonType.Machine)
        {
            on_back = OnClickedButtonClose,
            on_execute = OnClickedButtonDecide,
            text_execute = "TEXT_ID_WORKSHOP_DECIDE_TRANSPLANT_MAIN",
        };

    private SelectItemInfo? Source => m_select_info?.ConsumeItemInfoList?.FirstOrDefault();
    private bool HasBase => m_select_info is { BaseInstanceId: > 0 };

    protected override void Setup()
    {
        m_manager.QivInfoManager?.SetupQivInfo();
        ShowPlate(IconIndexType.BaseParts, m_select_info?.BaseItemInfo, flag_select: true);
        // The source's place opens for choosing once there is a base, since the base's category is
        // needed for that choice.
        ShowPlate(IconIndexType.ConsumeParts, Source, HasBase);
        if (m_footer.IsAlive())
            m_footer.ExecuteButtonInteractable = HasBase && Source is not null;
        // No base gives 0, a base alone gives BASE_CHOSEN whether the list is null or empty, and
        // both parts give BOTH_CHOSEN.
        m_workshop_mechanic
            .OrNull()
            ?.ChangeSituation(
                SITUATION,
                !HasBase || m_select_info?.ConsumeItemInfoList is null
                    ? HasBase
                        ? BASE_CHOSEN
                        : 0
                    : Source is null
                        ? BASE_CHOSEN
                        : BOTH_CHOSEN
            );
        ExecuteTutorial();
    }

    private void ShowPlate(IconIndexType which, SelectItemInfo? chosen, bool flag_select)
    {
        // A part without an instance ID above 0 or without item data becomes null, which the plate
        // draws as an empty place.
        MenuUtility.ItemInfo? item = chosen is not { InstanceId: > 0, SimpleItem: { } part }
            ? null
            : new(
                chosen.InstanceId,
                part.itemId,
                part.rarity,
                PitOf(chosen.InstanceId),
                MenuUtility.GetAwakenedSkillRank(chosen.InstanceId, part.itemId),
                flag_check: true
            );
        // The lambdas hold this very item, so after a new choice the plate has to be filled again
        // before its detail button shows the new part.
        m_item_plate_list[(int)which].ChangeInfo(which, item, flag_select, () => OnClickedButtonIcon(which), () => ShowDetail(which, item));
    }

    public void OnClickedButtonIcon(IconIndexType which)
    {
        if (which == IconIndexType.ConsumeParts)
            OnClickedButtonSelectConsumeItem();
        else if (which == IconIndexType.BaseParts)
            OnClickedButtonSelectBaseItem();
    }

    /// <summary>
    /// The base can be changed while a source is chosen, so the source's category goes along.
    /// </summary>
    public void OnClickedButtonSelectBaseItem() => Choose(SelectType.TransplantBase, PositionCategoryOf(Source));

    public void OnClickedButtonSelectConsumeItem()
    {
        // A negative category means that there is no usable base and brings the message; 0 is a
        // valid category and goes on.
        if (PositionCategoryOf(m_select_info?.BaseItemInfo) is >= 0 and var category)
            Choose(SelectType.TransplantConsume, category);
        else
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ATTENTION_TRANSPLANT_NOT_SELECTED_BASE_ITEM");
    }

    private void Choose(SelectType type, int category) =>
        Leave(MenuWorkshopSelectItem.ChangeScene(m_manager, type, m_select_info, category), OutGame_SE.Menu_General_Normal_Decide);

    private void ShowDetail(IconIndexType which, MenuUtility.ItemInfo? item)
    {
        if (item is null)
            return;
        // Marks the tapped plate and clears the other in one pass, since one panel serves both.
        for (int i = 0; i < m_item_plate_list.Length; i++)
            m_item_plate_list[i].Choice = i == (int)which;
        int tab = which == IconIndexType.ConsumeParts ? TAB_OF_SOURCE : TAB_OF_BASE;
        // ClearChoice is attached when the panel is made and not when it is reused, so it doesn't
        // pile up with each tap.
        if (!m_status.IsAlive())
        {
            var arg = new MenuStatusMain.Arg(MenuStatusMain.SceneType.WorkshopParts, item, item_info_compare: null, m_obj_info);
            arg.OnClosed.AddListener(ClearChoice);
            m_status = MenuStatusMain.Instantiate(arg);
        }
        else
            m_status.ChangeInfo(item);
        m_status.OrNull()?.OnClickedButtonTab(tab);
        m_status.OrNull()?.SetActiveAnimation(true, on_finished: null);
    }

    private void ClearChoice() => Array.ForEach(m_item_plate_list, static plate => plate.Choice = false);

    public void OnClickedButtonDecide()
    {
        // Setup can't switch the execute button off when the footer isn't alive, so the same
        // conditions are tested here.
        if (m_select_info is not { } info || !HasBase || Source is null)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuWorkshopTransplantDialog.OpenScene(m_manager, info, is_done =>
        {
            // A cancel and a failed request both arrive as false. They take the lower way, where
            // the panel and the marks go first and Setup then redraws from the current selection.
            if (is_done)
                Leave(MenuWorkshopTransplantResult.ChangeScene(m_manager, info));
            else
                SeeWhatIsLeft(() =>
                {
                    m_status.OrNull()?.SetActiveAnimation(false, on_finished: null);
                    ClearChoice();
                    Setup();
                });
        });
    }

    public void OnClickedButtonClose()
    {
        if (m_select_info is { } info)
        {
            // If this way out is taken, the selection stays as it is. Otherwise it is emptied
            // before the workshop's top gets it, so that no chosen part is carried along.
            if (LeaveToEntrance(info.SelectPositionId, OutGame_SE.Menu_General_Tap_Cancel))
                return;
            info.BaseItemInfo = null;
            info.ConsumeItemInfoList = null;
            info.SelectSlotIndex = -1;
        }
        Leave(MenuWorkshopTop.ChangeScene(m_manager, m_select_info), OutGame_SE.Menu_General_Tap_Cancel);
    }

    private void ExecuteTutorial() =>
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                // An ID that belongs to neither plate gives null, and the arrow is then requested
                // without a button.
                GameObject? button = button_id switch
                {
                    BUTTON_BASE => m_item_plate_list[0].GameObject,
                    BUTTON_CONSUME => m_item_plate_list[1].GameObject,
                    _ => null,
                };
                MenuTutorialManager.InstantiateViewArrowObject(button, arrow_position, arrow_type, ExecuteTutorial);
                // A cleared step starts the next by calling ExecuteTutorial again. The answer may
                // come after the screen has gone, hence the test.
                MenuTutorialManager.ClearTutorial(is_cleared =>
                {
                    if (is_cleared && !IsDestroyed)
                        ExecuteTutorial();
                });
            }
        );
}

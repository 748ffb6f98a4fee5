/*
 * Confirms a tradition and sends it to the server. Setup gathers the materials for the skill and
 * UpdateView fills the dialog; choosing notes changes m_success_item_quantity and m_success_rate,
 * which OnClickedButtonExecute later sends. The server's answer is stored in m_result, and Finish
 * closes the scene. The caller's action runs only from OnDestroyed, and only if Finish has set
 * m_tells, so closing by the button tells the caller nothing.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>The last look before a skill is handed on: what it replaces, what it takes, how likely it is, and notes that make it
/// likelier.</summary>
[SceneBehaviour]
public sealed partial class MenuWorkshopTraditionDialog : WorkshopOverlay
{
    private sealed record Opening(Action<int>? OnFinished) : WorkshopOpening;

    /// <summary>
    /// RATE_OF_NOTE is in percent for each note. NO_BUFF is what the request carries when no event
    /// value of 1 or more is there.
    /// </summary>
    private const int TRADITION_KNOWLEDGE = 80600100,
        RATE_OF_NOTE = 5,
        NO_BUFF = 100;

    [SceneData]
    private RectTransform[] m_obj_skill = [];

    [SceneData]
    private MenuWorkshopSpendLayout m_spend_layout = null!;

    [SceneData]
    private MenuWorkshopRate m_rate = null!;

    [SceneData]
    private RectTransform m_obj_buff_parent = null!;

    [SceneData]
    private GameObject[] m_obj_kit_list = [];

    [SceneData]
    private Image[] m_image_kit_icon_list = [];

    [SceneData]
    private Label[] m_text_kit_quantity_list = [];

    [SceneData]
    private RectTransform m_obj_multiple_select = null!;

    [SceneData]
    private MenuWorkshopRate m_total_rate = null!;

    [SceneData]
    private GameObject m_obj_notes = null!;

    [SceneData]
    private Image m_image_success_item_icon = null!;

    [SceneData]
    private GameObject m_obj_attention_text = null!;

    private Action<int>? m_on_finished;
    /// <summary>
    /// -1 stays in m_result when the dialog finishes without a tradition, as after a fresh request
    /// for the buffs. m_success_rate counts tenths of a percent.
    /// </summary>
    private int m_result = -1,
        m_success_item_quantity,
        m_success_rate;
    private List<TraditionMaterialMaster> m_material_list = [];

    /// <param name="on_finished">The server's answer; below 0 when nothing has happened.</param>
    public static SceneRequest? OpenScene(MenuPitboxManager manager, SelectInfo select_info, Action<int>? on_finished) =>
        Open(SceneID.WorkshopTraditionDialog, new Opening(on_finished) { Manager = manager, Selection = select_info });

    private protected override void Setup(WorkshopOpening opening)
    {
        m_on_finished = (opening as Opening)?.OnFinished;
        // An unknown skill gives group 0, and the filter below then lets no row through. The empty
        // list passes checkConsumeKitCount, so such a skill costs no materials.
        int group = MasterDataHolder.BodySkill?.GetDataByBodySkillId(m_select_info.GetConsumeTraditionBodySkill())?.traditionMaterialGroupId
            ?? 0;
        m_material_list =
        [
            .. (MasterDataHolder.TraditionMaterial?.Rows ?? []).Where(row => group > 0 && row.traditionMaterialGroupId == group),
        ];
        UpdateView();
        MenuTutorialManager.ExecuteTutorial(static (_, _, _, _) => MenuTutorialManager.ClearTutorial(null));
    }

    private void UpdateView()
    {
        int slot = m_select_info.SelectSlotIndex;
        BodySkillSlot? held = MenuUtility.GetPartsBodySkillSlotList(m_select_info.BaseInstanceId)?.Find(one => one.slot == slot);
        // An empty place shows as skill 0 and not done, as held is null there.
        MakeSkillPlate(held?.bodySkillId ?? 0, slot, held?.status == 1, m_obj_skill[0]);
        MakeSkillPlate(m_select_info.GetConsumeTraditionBodySkill(), slot, is_done: true, m_obj_skill[1]);
        m_spend_layout.ChangeInfo(m_select_info.ConsumeItemInfoList);
        for (int i = 0; i < m_obj_kit_list.Length; i++)
            ShowMaterial(i, m_material_list.ElementAtOrDefault(i));
        if (m_select_info.GetActiveBuffList(Buff.BuffCategory.Tradition) is { Count: > 0 } buffs)
            Buff.Instantiate(new Buff.Arg(buffs, m_obj_buff_parent));
        // This has to come before the notes are set up, because their limit and the total are
        // worked out from m_rate.BuffRate.
        m_rate.ChangeInfo(
            m_select_info.GetTraditionRate(),
            m_select_info.GetActiveBuffRate(Buff.BuffCategory.Tradition),
            is_display_buff_rate: false
        );

        int owned = UserDataHolder.ItemListCustomizeItem.GetItemQuantity(TRADITION_KNOWLEDGE);
        // The limit is the smaller of what is owned and what is needed: at 80 percent four notes
        // are needed, so a player with three can pick three and one with nine can pick four.
        var notes = new MultipleSelect.Arg(0, Math.Min(owned, NotesToCertain(m_rate.BuffRate)), 0, m_obj_multiple_select);
        notes.OnChangeValue.AddListener(count =>
        {
            m_success_item_quantity = count;
            ChangeTotalRate(m_rate.BuffRate + RATE_OF_NOTE * count);
        });
        if (notes.Max > 0)
            MultipleSelect.Instantiate(notes);
        m_obj_notes.SetActive(NotesToCertain(m_rate.BuffRate) > 0); // what is certain can't get likelier
        // The notes area stays visible to a player who owns none, but the total appears only when
        // at least one note can be picked.
        m_total_rate.GameObject.SetActive(notes.Max > 0);
        MenuUtility.LoadConsumeIconSprite(m_image_success_item_icon, TRADITION_KNOWLEDGE);
        // The listener runs only when the number changes, so the rate without notes must be set
        // here; otherwise executing straight away would send 0.
        ChangeTotalRate(m_rate.BuffRate);
        // Place 0 is the main skill, which MenuWorkshopTraditionMain doesn't let the player choose
        // again once its status is 1.
        m_obj_attention_text.SetActive(slot == 0);
    }

    /// <summary>
    /// Called for each kit plate, also those beyond the last material, so that unused plates are
    /// hidden.
    /// </summary>
    private void ShowMaterial(int index, TraditionMaterialMaster? material)
    {
        m_obj_kit_list[index].SetActive(material is not null);
        if (material is null)
            return;
        m_text_kit_quantity_list[index].Text = MenuWorkshopKitsSpendLayout.TextOf(
            material.quantity,
            UserDataHolder.ItemListCustomizeItem.GetItemQuantity(material.itemId)
        );
        MenuUtility.LoadConsumeIconSprite(m_image_kit_icon_list[index], material.itemId);
    }

    /// <summary>As many as make it certain; a part of a step takes a whole note.</summary>
    internal static int NotesToCertain(float rate) => Math.Max(0, (int)MathF.Ceiling((100 - rate) / RATE_OF_NOTE));

    private void ChangeTotalRate(float rate)
    {
        // Tenths keep one decimal in a whole number: 37.5 percent becomes 375. Anything finer is
        // cut off.
        m_success_rate = (int)(rate * 10);
        m_total_rate.ChangeInfo(rate, 0, is_display_buff_rate: false);
    }

    private bool checkConsumeKitCount() =>
        m_material_list.TrueForAll(static material =>
            UserDataHolder.ItemListCustomizeItem.GetItemQuantity(material.itemId) >= material.quantity
        );

    /// <summary>
    /// Nothing is sent until the selection, the materials and the end of the buffs have been
    /// checked, in that order. Short materials lead to an offer of the shop and an ended buff to a
    /// fresh list, and both leave without a request.
    /// </summary>
    public void OnClickedButtonExecute()
    {
        if (!m_select_info.HasBase || m_select_info.ConsumeItemInfoList is not { Count: > 0 } consumed)
            return;
        if (!checkConsumeKitCount())
        {
            WorkshopRoads.OfferShop(
                "TEXT_ID_ATTENTION_CONFIRM_TRADITION_USE_KIT",
                m_material_list.Select(static material => new SimpleItem { itemId = material.itemId, quantity = material.quantity }),
                () => MenuShopTop.ChangeScene(manager: null, WorkshopRoads.TraditionShop, m_select_info)
            );
            return;
        }
        if (!m_select_info.CheckBuffClosedTimestamp(Buff.BuffCategory.Tradition))
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TRADITION_ATTENTION_CLOSED_BUFF", AskBuffsAgain);
            return;
        }
        // Only the first event's value is sent; a missing list, an empty list or a value below 1
        // becomes NO_BUFF.
        int buff = m_select_info.TraditionBuffEventList?.FirstOrDefault()?.value ?? 0;
        List<SimpleItem> notes =
            m_success_item_quantity > 0
                ?
                [
                    new SimpleItem
                    {
                        itemId = TRADITION_KNOWLEDGE,
                        quantity = m_success_item_quantity,
                        rarity = 1,
                    },
                ]
                : [];
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The request gets its own copy of the consumed list, while the answer below works on the
        // list as it was when the button was pressed.
        m_manager.TraditionExecuteRequest(
            m_select_info.BaseInstanceId,
            m_select_info.SelectSlotIndex,
            m_select_info.GetConsumeTraditionBodySkill(),
            [.. consumed],
            notes,
            buff < 1 ? NO_BUFF : buff,
            m_success_rate,
            (result, slot, error_code) =>
            {
                // This comes before the result is stored, so m_result stays -1 and the caller can
                // tell that no tradition took place.
                if (error_code == ErrorCode.GAME_TRADITION_INVALID_BUFF_VALUE)
                {
                    AskBuffsAgain();
                    return;
                }
                m_result = result;
                // No slot in the answer means the tradition was refused. The local lists are then
                // left alone, but the result still goes to the caller.
                m_select_info.IsRefused = slot is null;
                if (slot is not null)
                    KeepResult(slot, consumed, notes);
                Finish();
            }
        );
    }

    /// <summary>An event has ended: the player looks at the chance once more.</summary>
    private void AskBuffsAgain() =>
        m_manager.BuffEventListRequest(buffs =>
        {
            // The fresh list goes into the shared selection before the dialog closes, so whoever
            // reads that selection next works with the new buffs.
            m_select_info.TraditionBuffEventList = buffs;
            Finish();
        });

    /// <summary>Who asked goes on when the dialog has gone.</summary>
    private void Finish()
    {
        // An answer can come after the player has closed the dialog, and there is then no scene
        // left to close.
        if (IsDestroyed)
            return;
        // Set before closing, because OnDestroyed reads it to decide whether the caller is told.
        m_tells = true;
        m_scene_object.CloseSelfScene();
    }

    private bool m_tells;

    protected override void OnDestroyed()
    {
        if (m_tells)
            m_on_finished.SafeInvoke(m_result);
    }

    public void OnClickedButtonClose()
    {
        m_scene_object.CloseSelfScene();
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }
}

/*
 * Shows how a part will look once it has taken over another part's build, asks for consent and
 * requests the transplant. OpenScene passes the selection and a callback, and Setup fills the
 * preview from both parts. The execute button runs checkRarity, then checkAttribute, then
 * Transplant, each going on when the one before ended in a yes. A successful answer goes to
 * KeepResult, which changes the player's local parts. The outcome waits in m_result until
 * OnDestroyed hands it to the callback, so a cancelled dialog reports false.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

/// <summary>The part as it will be: its own name and looks with the other one's build.</summary>
[SceneBehaviour]
public sealed class MenuWorkshopTransplantDialog : WorkshopOverlay
{
    private sealed record Opening(Action<bool>? OnFinished) : WorkshopOpening;

    private const int SLOTS = 7,
        STRONG_CLASS = 2;

    [SceneData]
    private RectTransform m_obj_customize = null!;

    [SceneData]
    private RectTransform m_obj_status = null!;

    [SceneData]
    private TextTableText m_text_confirm = null!;

    [SceneData]
    private GameObject m_obj_confirm_dressup = null!;
    private Action<bool>? m_on_finished;
    private bool m_result;

    /// <param name="on_finished">Whether it was done; called when the dialog has gone.</param>
    public static SceneRequest? OpenScene(MenuPitboxManager manager, SelectInfo select_info, Action<bool>? on_finished) =>
        Open(SceneID.WorkshopTransplantDialog, new Opening(on_finished) { Manager = manager, Selection = select_info });

    private SelectItemInfo? Target => m_select_info.BaseItemInfo;
    /// <summary>
    /// Just the first consumed part counts. A missing or empty list gives null, which has to be
    /// ruled out before use.
    /// </summary>
    private SelectItemInfo? Source => m_select_info.ConsumeItemInfoList?.FirstOrDefault();

    private protected override void Setup(WorkshopOpening opening)
    {
        // An opening of another kind carries no callback; the cast then gives null and nobody is
        // told how it ended.
        m_on_finished = (opening as Opening)?.OnFinished;
        m_manager.SceneObject = m_scene_object;
        // Both parts need an instance ID of 1 or more and item data. Otherwise text and preview
        // stay unfilled, but the callback is already kept and still gets its answer when the
        // dialog goes.
        if (Target is not { InstanceId: >= 1, SimpleItem: { } target } || Source is not { InstanceId: >= 1, SimpleItem: { } source_item })
            return;
        // Here body is the target's record, whatever kind of part it is. Either record may be
        // null, and the lines below allow for that.
        Item? body = UserDataHolder.ItemListParts.GetItemDataByInstanceID(Target.InstanceId),
            source = UserDataHolder.ItemListParts.GetItemDataByInstanceID(Source.InstanceId);
        bool is_body = IsBody(target.itemId);
        m_text_confirm.text = is_body ? "TEXT_ID_CONFIRM_TRANSPLANT_BODY" : "TEXT_ID_CONFIRM_TRANSPLANT";
        m_obj_confirm_dressup.SetActive(is_body);

        List<BodySkillSlot>? skills = MenuUtility.GetPartsBodySkillSlotList(Source.InstanceId);
        // A body takes the source's count, another part keeps the target's own: with 3 on the
        // source and 1 on the target, a body shows 3 and another part 1.
        int over_limit = (is_body ? source : body)?.styleLevelOverLimitCount ?? 0;
        if (is_body)
            ShowBodyBuild(target.itemId, source_item, skills, over_limit);
        if (source is not null)
            ShowSlots(source_item.rarity, source.customizeList);

        // The target's IDs are joined with the source's rarity and awakened rank, so a target of
        // rarity 3 and a source of rarity 5 show as the target at 5. Without a QivInfoManager the
        // fourth value is -1.
        var preview = new MenuUtility.ItemInfo(
            Target.InstanceId,
            target.itemId,
            source_item.rarity,
            m_manager.QivInfoManager?.GetQivInfo(Target.InstanceId) ?? -1,
            MenuUtility.GetAwakenedSkillRank(Source.InstanceId, source_item.itemId),
            flag_check: true
        );
        // The same preview goes in as the item and as its comparison, so the two sides are equal.
        MenuStatusMain.Instantiate(
            new MenuStatusMain.Arg(MenuStatusMain.SceneType.HoldIconInfo, preview, preview, m_obj_status)
            {
                CustomizeInstance = source is null
                    ? null
                    :
                    [
                        new CustomizeInstance
                        {
                            // The source's slots go under the target's ID because the preview
                            // carries that ID; the source's own would not match it.
                            instanceId = Target.InstanceId,
                            slotMax = source_item.rarity,
                            customizeSlotList = source.customizeList,
                        },
                    ],
                BodySkillSlotList = skills,
                DressUpList = body?.dressUpList ?? [],
                AwakeningSkillList = source?.awakeningSkillList ?? [],
                StyleOverLimitCount = over_limit,
            }
        );
    }

    private static bool IsBody(int item_id) => ItemID.GetSubCategory(item_id) == SUB_CATEGORY_PARTS_BODY;

    /// <summary>
    /// Missing master data gives class 0, which differs from STRONG_CLASS and so counts as not
    /// strong.
    /// </summary>
    private static int ClassOf(int item_id) =>
        MasterDataHolder.MasterDataAttribute?.GetData(MenuUtility.GetItemAttribute(item_id))?.attributeClassId ?? 0;

    private void ShowBodyBuild(int target_id, SimpleItem source, List<BodySkillSlot>? skills, int over_limit)
    {
        if (MenuUtility.GetStyleLvInfoByBodyParts(source.itemId, source.rarity, over_limit) is { } style)
        {
            // The first letter comes from the source's style, the second from the target's class:
            // an upper style going to a target of class 1 gives H_TO_L, to one of class 2 H_TO_H.
            string text = TextTable.GetText(
                $"TEXT_ID_WORKSHOP_TRANSPLANT_CONFIRM_STYLE_LV_OVER_LIMIT_{(style.IsUpper ? "H" : "L")}_TO_{(ClassOf(target_id) == STRONG_CLASS ? "H" : "L")}"
            );
            MenuStatusStyleUpgradeSlot.Instantiate(
                new MenuStatusStyleUpgradeSlot.Arg(style.IsUpper, style.OverLimitCount, text, m_obj_customize)
            );
        }
        foreach (BodySkillSlot skill in skills ?? [])
            MakeSkillPlate(skill.bodySkillId, skill.slot, skill.status == 1, m_obj_customize);
    }

    /// <summary>A part has as many places as its rarity says; the others are locked.</summary>
    private void ShowSlots(int rarity, List<CustomizeSlot> slots)
    {
        MenuStatusUpgradeSlot.Instantiate(new MenuStatusUpgradeSlot.Arg(rarity, slots, m_obj_customize));
        for (int i = 0; i < SLOTS; i++)
        {
            // A place without an entry gets a blank one with customizeId -1, so even an empty list
            // gives each place something to draw.
            CustomizeSlot slot = slots.Find(one => one.slot == i) ?? new CustomizeSlot { slot = i, customizeId = -1 };
            var plate = MenuUpgradeSlotPlate.Instantiate(
                new MenuUpgradeSlotPlate.Arg(slot, flag_slot_button: false, m_obj_customize),
                small_flag: true
            );
            // Places count from 0, so rarity 4 leaves 0 to 3 open and locks 4 to 6. The lambda
            // holds the slot of its own round; an ID of 12 asks for texts ending in 00012.
            plate?.ChangeSlot(slot, flag_slot_button: false, i >= rarity, flag_click_event: false, _ =>
                MenuStatusDialog.Instantiate(
                    new MenuStatusDialog.TextArg(
                        $"TEXT_ID_CUSTOM_NAME_{slot.customizeId:D5}",
                        $"TEXT_ID_CUSTOM_DESCRIPTION_{slot.customizeId:D5}"
                    )
                )
            );
        }
    }

    // Asked once more when something gets worse

    public void OnClickedButtonExecute() =>
        checkRarity(is_sure =>
        {
            // The second question waits for a yes to the first. A no to either ends here, with the
            // dialog still open and nothing sent.
            if (is_sure)
                checkAttribute(is_sure_too =>
                {
                    if (is_sure_too)
                        Transplant();
                });
        });

    private void checkRarity(Action<bool> on_finished)
    {
        // A missing part counts as a no, which is why checkAttribute can read both parts without
        // testing them. Equal or higher rarity passes without a question: 5 onto 4 goes on, 3 onto
        // 5 asks.
        if (Target?.SimpleItem is not { } target || Source?.SimpleItem is not { } source)
            on_finished(false);
        else if (source.rarity >= target.rarity)
            on_finished(true);
        else
            AskAboutLoss("TEXT_ID_ATTENTION_CONFIRM_TRANSPLANT_RARITY", on_finished);
    }

    private void checkAttribute(Action<bool> on_finished)
    {
        int target = Target!.SimpleItem!.itemId;
        int source = Source!.SimpleItem!.itemId;
        // Asks when a source of STRONG_CLASS would go into a target of another class: 2 onto 1
        // asks, while 2 onto 2 and 1 onto 2 pass.
        if (ClassOf(source) != STRONG_CLASS || ClassOf(target) == STRONG_CLASS)
            on_finished(true);
        else
            AskAboutLoss(
                IsBody(source) ? "TEXT_ID_ATTENTION_CONFIRM_TRANSPLANT_STYLE" : "TEXT_ID_ATTENTION_CONFIRM_TRANSPLANT_ATTRIBUTE",
                on_finished
            );
    }

    private static void AskAboutLoss(string question, Action<bool> on_finished)
    {
        // The box gets on_finished itself, so the player's answer goes straight back into the
        // chain of checks.
        SelectDialog? dialog = MenuUtility.InstantiateMessageBoxYesNo(question, on_finished, "TEXT_ID_TRANSPLANT");
        dialog?.WarnOfLoss();
        dialog?.LeadOn();
    }

    private void Transplant()
    {
        // The questions leave time for the dialog to go or the selection to change, so both are
        // tested again before anything is sent.
        if (IsDestroyed || Target is not { InstanceId: > 0 } || Source is not { InstanceId: > 0 })
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_manager.RequestTransplant(Target.InstanceId, Source.InstanceId, is_done =>
        {
            // Has to be set before the scene is closed below, because OnDestroyed reads it.
            m_result = is_done;
            m_select_info.IsRefused = !is_done;
            // Comes before the IsDestroyed test: the transplant has happened even if the dialog
            // has gone, and the local parts must follow it.
            if (is_done)
                KeepResult();
            if (IsDestroyed)
                return;
            if (is_done)
                m_scene_object.CloseBehindPicture();
            else
                m_scene_object.CloseSelfScene();
        });
    }

    /// <summary>What has woken in the source comes with the next look at the player's parts.</summary>
    private void KeepResult()
    {
        // Without a manager the left side is null, and null >= 0 is false, so the machines are
        // then left as they are.
        if (m_manager.QivInfoManager?.GetQivInfo(Target!.InstanceId) >= 0)
            UserDataHolder.MachineList.SetDirty();
        ItemListParts parts = UserDataHolder.ItemListParts;
        // Without the source's record there is nothing to copy, so the target stays unchanged too.
        if (parts.GetItemDataByInstanceID(Source!.InstanceId) is not { } source)
            return;
        if (parts.GetItemDataByInstanceID(Target!.InstanceId) is { } target)
        {
            // Looked up by the source's ID, before the source is written back with a smaller
            // quantity below. A null result becomes an empty list.
            target.bodySkillList = MenuUtility.GetPartsBodySkillSlotList(Source.InstanceId) ?? [];
            target.customizeList = source.customizeList;
            target.rarity = source.rarity;
            parts.SetItemData(target);
            parts.SetDirty(target);
            // The selection holds a rarity besides the one in the record; without this line it
            // would still give the old one to whoever reads it next.
            Target.SimpleItem!.rarity = source.rarity;
        }
        // Runs even when the target's record is missing. A source with quantity 1, of which 1 is
        // used, comes to 0.
        source.quantity -= Source.SimpleItem!.quantity;
        parts.SetItemData(source);
    }

    public void OnClickedButtonClose()
    {
        m_scene_object.CloseSelfScene();
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }

    protected override void OnDestroyed() => m_on_finished.SafeInvoke(m_result);
}

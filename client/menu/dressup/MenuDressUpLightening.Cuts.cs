/*
 * Lets the player try a cut on the model, pay for it and see what it changed. toLightening opens a
 * panel on the builder and notes it in m_select_index; OnClickedButtonExecute asks in a dialog,
 * and executeLightening sends the request. On success the owned part is updated, the body is
 * photographed before and after, and a cut-in leads to ShowResult; on refusal TakeCuts brings the
 * model in line with the player's data. Whoever leaves a trial must choose between CloseTriedCut,
 * which mends the model, and ForgetTriedCut, which leaves it cut.
 */
using System.Collections;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuDressUpLighteningPlate;
using static Tavrin.Client.Menu.MenuUtility;
using DressUp = Tavrin.Protocol.Records.DressUp;

namespace Tavrin.Client.Menu;

// Cutting a panel out of the body. The chosen one is shown as a ghost until the server has cut it.
public sealed partial class MenuDressUpLightening
{
    /// <summary>The cut that is only tried; -1 = none.</summary>
    private int m_select_index = -1;

    /// <summary>
    /// The builder reports a tried panel as cut, too, so the tried index is ruled out first: with
    /// panel 2 on trial, IsCut(2) is false though the model shows it open. Needs a builder.
    /// </summary>
    private bool IsCut(int index) => index != m_select_index && Builder!.IsLighteningBody(index);

    /// <summary>
    /// Null while the list is missing, for an index at or above the limit, and for a type the list
    /// doesn't hold.
    /// </summary>
    private DressUp? getDressUpInfo(int index) =>
        index < m_lightening_limit ? m_dress_up_list?.Find(cut => cut.type == GetDressUpLighteningType(index)) : null;

    private Arg CutPlate(int index)
    {
        var plate = new Arg(PlateType.Lightening, index, GetLighteningName(index))
        {
            State = StateType.Finish,
            Select = index == m_select_index,
        };
        // A panel that is really cut keeps the Finish state from above and needs no price or
        // attention.
        if (IsCut(index))
            return plate;
        DressUp? cut = getDressUpInfo(index);
        string attention = getAttentionText(cut);
        return plate with
        {
            State = attention == "" ? StateType.Enable : StateType.Disable,
            StringAttention = attention,
            LeadsOn = LacksOnlyMaterial(cut),
            StringInfo = MaterialsOf(cut),
        };
    }

    private static string MaterialsOf(DressUp? cut) =>
        string.Join(", ", cut?.consumeItemList.Select(static item => $"{GetItemName(item.itemId)} {CountText(item.quantity)}") ?? []);

    private Arg MeshPlate(int index)
    {
        var plate = new Arg(PlateType.Mesh, index, GetLighteningName(index));
        if (!IsCut(index))
            return plate with { State = StateType.Disable, StringAttention = TextTable.GetText("TEXT_ID_ATTENTION_NO_LIGHTNING") };
        // A body without an entry for this panel counts as mesh 0.
        int mesh = (int)(
            MenuPitboxManager.GetMachineDressUp(CreateMachineSetting(SelectMachineSlotIndex), GetDressUpLighteningType(index))?.value ?? 0
        );
        return GetDressUpColorId(mesh) > 0 ? plate with { State = StateType.Finish, StringInfo = GetItemName(mesh) ?? "" } : plate;
    }

    /// <summary>The first thing that the player lacks for a cut.</summary>
    private static string getAttentionText(DressUp? cut)
    {
        // No record gives no attention, so CutPlate shows the plate as enabled.
        if (cut is null)
            return "";
        // Level goes before items: at level 18 with 20 required, the player reads about the level
        // even if materials are short as well.
        if (UserDataHolder.UserInfo.Body.level < cut.requireLevel)
            return TextTable.GetText("TEXT_ID_UI_CUT_NEEDS_LEVEL", cut.requireLevel);
        // Required items are looked at before those that get used up. Holding exactly the quantity
        // is enough, 3 of 3 for instance.
        SimpleItem? lacking = cut.requiredItemList.Find(static item => UserDataHolder.ItemList.GetItemQuantity(item.itemId) < item.quantity)
            ?? cut.consumeItemList.Find(static item => GetConsumeItemCount(item.itemId) < item.quantity);
        return lacking is null ? "" : TextTable.GetText("TEXT_ID_NOT_ENOUGH_CONSUME", GetTextLack(lacking.itemId, lacking.quantity));
    }

    /// <summary>
    /// True when level and required items suffice and at least one consumable is short, which is
    /// the case that a shop can mend. The comparisons must stay in step with getAttentionText.
    /// </summary>
    private static bool LacksOnlyMaterial(DressUp? cut) =>
        cut is not null
        && UserDataHolder.UserInfo.Body.level >= cut.requireLevel
        && cut.requiredItemList.TrueForAll(static item => UserDataHolder.ItemList.GetItemQuantity(item.itemId) >= item.quantity)
        && cut.consumeItemList.Exists(static item => GetConsumeItemCount(item.itemId) < item.quantity);

    private void OfferMaterial(DressUp cut) => MenuUpgradeList.OfferShop(cut.consumeItemList, () =>
        {
            // The trial is taken back before the scene changes, so that the model doesn't keep a
            // cut that was never paid for.
            CloseTriedCut();
            MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Upgrade, m_given);
        });

    private void toLightening(int index)
    {
        // The tried panel counts as cut here, so choosing it again changes nothing.
        if (Builder is not { } builder || IsBuilding || builder.IsLighteningBody(index))
            return;
        // Checked before the old trial is closed: an offer of the shop leaves the current trial
        // standing.
        if (getDressUpInfo(index) is { } cut && LacksOnlyMaterial(cut))
        {
            OfferMaterial(cut);
            return;
        }
        // Must run while m_select_index still names the old panel, or that one would stay open on
        // the model.
        CloseTriedCut();
        builder.SetToLighteningBody(index, is_lightening: true);
        Panel?.SetToLighteningBody(index, is_lightening: true);
        TurnMachineToCut(index);
        m_select_index = index;
        Panel?.UpdateView(); // a lighter body changes the score
        updateView();
    }

    private void CloseTriedCut()
    {
        if (m_select_index >= 0)
            Builder?.SetToLighteningBody(m_select_index, is_lightening: false);
        ForgetTriedCut();
    }

    /// <summary>
    /// Ends the trial without touching the builder's model; meant for a panel that has turned out
    /// to be really cut.
    /// </summary>
    private void ForgetTriedCut()
    {
        m_select_index = -1;
        Panel?.SetToLighteningBody(index: -1, is_lightening: false);
    }

    private void EndCutting()
    {
        if (m_menu_type != MenuType.Lightening)
            return;
        CloseTriedCut();
        m_manager.ModelMachine.OrNull()?.TeardownCameraEffectComponent();
    }

    private void OnClickedButtonExecute()
    {
        if (getDressUpInfo(m_select_index) is not { } cut)
            return;
        // The dialog runs its callback before it closes itself, hence WhenInFront: the request
        // waits until this screen is in front again.
        MenuDressUpDialog.OpenScene(
            MenuDressUpDialog.DialogType.Confirm,
            cut.effectList,
            () => WhenInFront(() => executeLightening(cut)),
            on_canceled: null,
            string.Join(
                "\n",
                cut.consumeItemList.Select(static item =>
                    TextTable.GetText(
                        "TEXT_ID_UI_CUT_MATERIAL",
                        GetItemName(item.itemId) ?? "",
                        item.quantity,
                        GetConsumeItemCount(item.itemId)
                    )
                )
            )
        );
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void executeLightening(DressUp cut)
    {
        if (Body is not { } body)
            return;
        m_manager.RequestDressUpLightening(body.instanceId, cut.type, (is_cut, dress_ups) =>
        {
            // The answer can arrive after the screen is gone.
            if (IsDestroyed)
                return;
            if (!is_cut)
            {
                // After a refusal the player's parts and items are looked at again, as the panel
                // may be cut already.
                SeeWhatIsLeft([UserDataHolder.ItemListParts, UserDataHolder.ItemListCustomizeItem], TakeCuts);
                return;
            }
            // Kept aside, since ForgetTriedCut sets the field to -1 and the photographs still need
            // the panel.
            int index = m_select_index;
            ForgetTriedCut();
            List<StatusViewInfo> before = [],
                after = [];
            if (UserDataHolder.ItemListParts.GetItemDataByInstanceID(body.instanceId) is { } owned)
            {
                // Read before dressUpList is replaced: both lists come from the same object, and
                // afterwards the old values could no longer be worked out.
                before = MenuUpgradeList.ValuesOf(owned);
                owned.dressUpList = dress_ups ?? [];
                UserDataHolder.ItemListParts.ModifyItemData(owned);
                after = MenuUpgradeList.ValuesOf(owned);
            }
            VisualBodySetting.UpdateVisualBodyMachinePartsSettingForDressUp(
                Builder?.GetPartsSetting(PositionId.BODY),
                Builder?.GetPartsSetting(PositionId.VISUAL_BODY)
            );
            // Filled by PhotographCut during Fetch; the cut-in opens afterwards and gets the same
            // array.
            var photos = new Sprite?[2];
            Fetch(
                needs => needs.Then(PhotographCut(index, photos)),
                () =>
                    TextCutin.OpenScene(
                        TextCutin.CutinType.Lightening,
                        body.partsId,
                        [.. cut.requiredItemList.Take(1).Select(static item => item.itemId)],
                        on_finished: () =>
                        {
                            if (!IsDestroyed)
                                WhenInFront(() => ShowResult(cut, before, after));
                        },
                        on_animetion_middle: () => m_manager.ModelMachine.OrNull()?.RefreshCameraEffectComponent(),
                        dressup_category: cut.type,
                        photos: photos
                    )
            );
        });
    }

    /// <summary>Panels that were cut on another device are open here, too.</summary>
    private void TakeCuts()
    {
        if (
            Builder is not { } builder
            || Body is not { } body
            || UserDataHolder.ItemListParts.GetItemDataByInstanceID(body.instanceId) is not { } owned
        )
            return;
        // Only opens panels: one that the owned part doesn't list is left as it is.
        for (int i = 0; i < m_lightening_limit; i++)
        {
            if (!owned.dressUpList.Exists(cut => cut.type == GetDressUpLighteningType(i)))
                continue;
            // The tried panel is cut in the player's data, so the trial ends but the model stays
            // open.
            if (i == m_select_index)
                ForgetTriedCut();
            builder.SetToLighteningBody(i, is_lightening: true);
        }
        // Has to precede the next step, because this call takes the glow away, as PhotographCut
        // uses it.
        builder.RefreshLighteningEffectMode();
        if (m_select_index >= 0)
            builder.SetToLighteningBody(m_select_index, is_lightening: true); // with its glow
        Panel?.UpdateView();
        updateView();
    }

    /// <summary>The body whole and with its new window, neither of them glowing.</summary>
    private IEnumerator PhotographCut(int index, Sprite?[] photos)
    {
        // The trial has left the panel open, so it is closed for the first picture and opened
        // again for the second; the model ends up cut. Without a model the pictures stay null.
        Builder?.SetToLighteningBody(index, is_lightening: false);
        yield return null; // the glow goes with the frame
        photos[0] = Photograph();
        Builder?.SetToLighteningBody(index, is_lightening: true);
        Builder?.RefreshLighteningEffectMode();
        photos[1] = Photograph();
    }

    /// <summary>The plates are drawn anew once the kits are counted again: the next cut may be out of reach now.</summary>
    private void ShowResult(DressUp cut, List<StatusViewInfo> before, List<StatusViewInfo> after)
    {
        MenuDressUpDialog.OpenScene(
            MenuDressUpDialog.DialogType.Result,
            cut.effectList,
            before,
            after,
            execute_action: null,
            on_canceled: null
        );
        // Drawn at once with the counts at hand, and again below when the synchronisation is
        // through.
        updateView();
        WaitSynchronizeAllIfNeeds(() =>
        {
            if (IsDestroyed)
                return;
            Panel?.UpdateView();
            updateView();
        });
    }
}

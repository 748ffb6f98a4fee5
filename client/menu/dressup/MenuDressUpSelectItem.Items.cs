/*
 * Chooses, confirms and applies sprays, stickers and meshes, with s_kinds holding the texts and
 * sub-category of each. FindWornItem compares the stored machine with the model to set
 * m_select_id_backup and m_select_id. ExecuteItem then refuses what is already applied, offers the
 * shop when none is in stock, or asks the player and calls RequestItem. A good answer goes to
 * OnApplied, which updates the local stock and shows the change with photos from before and after.
 */
using System.Collections;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.DressUp;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Sprays, stickers and meshes. Anything can be tried; applying uses one up.
public sealed partial class MenuDressUpSelectItem
{
    private sealed record ItemKind(
        int SubCategory,
        TextCutin.CutinType Cutin,
        string Title,
        string Execute,
        string Confirm,
        string Same,
        string SameDefault,
        string Finish
    )
    {
        /// <summary>The item that puts the body back as it came.</summary>
        public int Default => SubCategory * ItemID.SUB_CATEGORY_BASE;
    }

    /// <summary>By <see cref="MenuType"/>.</summary>
    private static readonly ItemKind[] s_kinds =
    [
        new(
            SUB_CATEGORY_ITEM_STYLING_MESH,
            TextCutin.CutinType.Mesh,
            "TEXT_ID_MESH",
            "TEXT_ID_EXECUTE_MESH",
            "TEXT_ID_CONFIRM_MESH",
            "TEXT_ID_ERROR_MESH",
            "TEXT_ID_ERROR_MESH_DEFAULT",
            "TEXT_ID_FINISH_MESH"
        ),
        new(
            SUB_CATEGORY_ITEM_SPRAY,
            TextCutin.CutinType.Color,
            "TEXT_ID_COLORLING",
            "TEXT_ID_EXECUTE_COLOR",
            "TEXT_ID_CONFIRM_BODY_COLOR",
            "TEXT_ID_ERROR_COLOR",
            "TEXT_ID_ERROR_COLOR_DEFAULT",
            "TEXT_ID_FINISH_COLOR"
        ),
        new(
            SUB_CATEGORY_ITEM_STICKER,
            TextCutin.CutinType.Sticker,
            "TEXT_ID_STICKER",
            "TEXT_ID_EXECUTE_STICKER",
            "TEXT_ID_CONFIRM_STICKER",
            "TEXT_ID_ERROR_STICKER",
            "TEXT_ID_ERROR_STICKER_DEFAULT",
            "TEXT_ID_FINISH_STIKCER"
        ),
    ];

    /// <summary>
    /// Holds only for Mesh, Color and Sticker, which are 0 to 2. Led and Doll lie past the end of
    /// the table, so callers test IsBodyOption first.
    /// </summary>
    private ItemKind Kind => s_kinds[(int)Menu];

    /// <summary>The item that leaves a cut open is no mesh.</summary>
    private bool TakesMeshOut => Menu == MenuType.Mesh && m_select_id == Kind.Default;

    /// <summary>
    /// Colour and sticker have one type each, while a mesh takes its type from the cut it is for,
    /// so SelectSlotIndex matters only there.
    /// </summary>
    private int DressUpType =>
        Menu switch
        {
            MenuType.Color => DRESS_UP_TYPE_COLOR,
            MenuType.Sticker => DRESS_UP_TYPE_STICKER,
            _ => GetDressUpLighteningType(m_given!.SelectSlotIndex),
        };

    /// <summary>
    /// The stored machine gives the backup and the model gives the choice. If an item is stored but
    /// the model shows none, the choice becomes the default item instead of 0, because 0 can't be
    /// executed and the player could not apply the change back.
    /// </summary>
    private void FindWornItem()
    {
        m_select_id_backup = Worn(CreateMachineSetting(SelectMachineSlotIndex));
        m_select_id = Worn(Builder?.GetSettingsResult());
        if (m_select_id == 0 && m_select_id_backup != 0)
            m_select_id = Kind.Default;

        // No entry, a value of 0 and the default item all come out as 0, so they compare as equal.
        long Worn(MachineSetting? machine) =>
            MenuPitboxManager.GetMachineDressUp(machine, DressUpType)?.value is > 0 and long item && item != Kind.Default ? item : 0;
    }

    /// <summary>Who comes back from the shop or another list still has on the machine what was tried there.</summary>
    private IEnumerator PhotographWorn()
    {
        // Nothing was tried yet, so no photo is needed here; OnClickedButtonSelect takes it before
        // the first change.
        if (m_select_id == m_select_id_backup || Builder is not { } builder)
            yield break;
        // Puts the stored item on just for the photo, then the tried one again. Each change is
        // waited for frame by frame: a photo taken sooner could show the body half dressed, and
        // the screen could open with the wrong look.
        Wear(builder, DressUpType, (int)m_select_id_backup);
        while (!builder.IsBodyDressed)
            yield return null;
        m_before = Photograph();
        Wear(builder, DressUpType, (int)m_select_id);
        while (!builder.IsBodyDressed)
            yield return null;
    }

    /// <summary>
    /// Compares colour ids and not item ids, so two different ids with the same colour id count as
    /// the same look.
    /// </summary>
    private bool IsApplied => GetDressUpColorId((int)m_select_id) == GetDressUpColorId((int)m_select_id_backup);

    /// <summary>
    /// The question is put together from up to three lines. The warning that the item is used up is
    /// left out for the default item, and the one about losing the present item is left out when
    /// its colour id is 0.
    /// </summary>
    private void ExecuteItem()
    {
        int item_id = (int)m_select_id;
        if (IsApplied)
            InstantiateMessageBoxOk(GetDressUpColorId(item_id) != 0 ? Kind.Same : Kind.SameDefault, flag_error_se: true);
        else if (checkConsumeItemCount(item_id))
            InstantiateMessageBoxYesNo(
                TextTable.GetText(TakesMeshOut ? "TEXT_ID_UI_CONFIRM_MESH_OUT" : Kind.Confirm, GetItemName(item_id) ?? "")
                    + (item_id == Kind.Default ? "" : "\n" + TextTable.GetText("TEXT_ID_UI_DRESSUP_USES_UP"))
                    + (
                        GetDressUpColorId((int)m_select_id_backup) == 0
                            ? ""
                            : "\n" + TextTable.GetText("TEXT_ID_UI_DRESSUP_LOST", GetItemName((int)m_select_id_backup) ?? "")
                    ),
                yes =>
                {
                    if (yes)
                        RequestItem(item_id);
                },
                Kind.Title
            );
    }

    private bool checkConsumeItemCount(int item_id)
    {
        if (GetConsumeItemCount(item_id) > 0)
            return true;
        // The answer is false at once, while the offer comes later, when the shop's line-up has
        // been synchronised. The screen may be gone by then, hence the test.
        WaitSynchronize(UserDataHolder.ShopLineUp, flag_set_dirty: true, () =>
        {
            if (!IsDestroyed)
                OfferShop(item_id);
        });
        return false;
    }

    /// <summary>Each colour has its days there.</summary>
    private void OfferShop(int item_id) =>
        InstantiateMessageBox(
            Kind.Title,
            TextTable.GetText(
                MenuShopTop.IsOnSale(item_id) ? "TEXT_ID_ATTENTION_CONSUME_ITEM" : "TEXT_ID_UI_OTHERS_TODAY",
                GetItemName(item_id) ?? ""
            ),
            flag_message_center: true,
            "TEXT_ID_GO_TO_SHOP",
            ToShop,
            "TEXT_ID_CANCEL",
            on_sub: null
        )
            ?.TakeReturn();

    /// <summary>What was tried travels in the record, not on the model: the player may not come back.</summary>
    private void ToShop()
    {
        // Taken before applyBackupData, because WayBack reads the tried items off the model and
        // the reset would wipe them.
        ParamInfo way_back = WayBack with { Tried = m_select_id };
        applyBackupData();
        MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Dressup, way_back);
    }

    private void RequestItem(int item_id)
    {
        if (Body is not { } body)
            return;
        // A mesh is sent only for a valid type and a cut below the limit: with a limit of 2, slots
        // 0 and 1 pass and slot 2 sends nothing.
        if (Menu == MenuType.Color)
            m_manager.RequestDressUpColoring(body.instanceId, item_id, Answered);
        else if (Menu == MenuType.Sticker)
            m_manager.RequestDressUpSticker(body.instanceId, item_id, Answered);
        else if (DressUpType >= 0 && m_given!.SelectSlotIndex < m_given.LighteningLimit)
            m_manager.RequestDressUpStylingMesh(body.instanceId, DressUpType, item_id, Answered);

        // The answer may come after the player has left, and then no box or list may be touched.
        void Answered(bool is_applied)
        {
            if (IsDestroyed)
                return;
            if (is_applied)
                OnApplied(body, item_id);
            else
                SeeWhatIsLeft([UserDataHolder.ItemListConsumeItem], () =>
                {
                    // On a refusal the stock is read again first, then the list is set up with the
                    // same item still checked.
                    m_select_item.OrNull()?.SetupList([m_select_id], check_list_parm: null, ignore_id_list: null);
                    m_select_item.OrNull()?.UpdateView();
                });
        }
    }

    private void OnApplied(MachineParts body, int item_id)
    {
        // The default item uses nothing up. For the others the local count is lowered by one, from
        // 3 to 2 for example, to match what was applied.
        if (item_id != Kind.Default && GetItemData(item_id, 1) is { } stock)
        {
            stock.quantity--;
            UserDataHolder.ItemListConsumeItem.ModifyItemData(stock);
        }
        // From here on the item counts as stored, so IsApplied holds for it.
        m_select_id_backup = item_id;
        UserDataHolder.MachineList.SetDirty();
        UserDataHolder.ItemListParts.SetDirty(body.partsId);
        // Opening a cut again has no cut-in and no photos, only a message that leads back.
        if (TakesMeshOut)
        {
            InstantiateMessageBoxOk("TEXT_ID_UI_MESH_OUT", GoBack);
            return;
        }
        TextCutin.OpenScene(
            Kind.Cutin,
            body.partsId,
            [item_id],
            on_finished: () =>
            {
                if (!IsDestroyed)
                    InstantiateMessageBoxOk(Kind.Finish, GoBack);
            },
            dressup_category: DressUpType,
            photos: [m_before, Photograph()]
        );
        // The cut-in has the photo now. Without this, OnDestroyed would dispose of the picture
        // while it may still be in use.
        m_before = null;
    }

    /// <summary>The machine before the first try.</summary>
    private Sprite? m_before;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // Reached with a photo when the player tried something but no cut-in took it over.
        m_before.Dispose();
    }
}

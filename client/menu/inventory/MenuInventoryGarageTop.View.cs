/*
 * Draws the left and right place of a move with the parts chosen to leave them, and carries the
 * move out. UpdateView redraws from m_move_info, so whatever changes a place or a choice calls it
 * afterwards. ChangePlace alters which places face each other, while OnClickedButtonChangeList
 * hands the same m_move_info to the item list for picking. OnClickedButtonExecute checks the room,
 * asks the player and calls Send; the local tables change after the server has confirmed the move.
 * Index 0 of the paired arrays is ListFrom, index 1 is ListTo.
 */
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Both sides with what is chosen there, and the move itself.
public sealed partial class MenuInventoryGarageTop
{
    private const int ICONS_A_LINE = 5;

    // One of each for the left and for the right side.
    [SceneData]
    private GameObject[] m_obj_list = [];

    [SceneData]
    private TextTableText[] m_text_list_title = [];

    [SceneData]
    private Label[] m_text_count = [];

    [SceneData]
    private Label[] m_text_max = [];

    /// <summary>
    /// The count as it would be after the move, shown while it differs from the present count.
    /// </summary>
    [SceneData]
    private Label[] m_text_count_result = [];

    [SceneData]
    private Label[] m_text_max_result = [];

    [SceneData]
    private GameObject[] m_obj_no_data = [];

    [SceneData]
    private GameObject[] m_obj_arrow_text_list = [];

    [SceneData]
    private GameObject[] m_obj_mark_text_list = [];

    [SceneData]
    private ScrollView[] m_scroll_rect_list = [];

    [SceneData]
    private RectTransform[] m_obj_side_select = [];

    [SceneData]
    private Image m_obj_arrow = null!;

    /// <summary>
    /// Index 0 is for a move in one direction, index 1 for no move at all.
    /// </summary>
    [SceneData]
    private Sprite[] m_sprite_arrow = [];

    /// <summary>
    /// Made on first use by ShowPlaceChoosers and then updated in place.
    /// </summary>
    private readonly SideSelect?[] m_side_select = new SideSelect?[2];

    /// <summary>
    /// Reads the places and choices afresh from m_move_info and stores nothing itself. The execute
    /// button needs a choice on at least one side; lack of room doesn't disable it but turns the
    /// result red and is refused in OnClickedButtonExecute.
    /// </summary>
    private void UpdateView()
    {
        GarageInfo?[] places = [m_move_info.GetGarageInfo(ListType.ListFrom), m_move_info.GetGarageInfo(ListType.ListTo)];
        int[] chosen = [places[0]?.PartsList?.Count ?? 0, places[1]?.PartsList?.Count ?? 0];
        if (m_footer is not null)
            m_footer.ExecuteButtonInteractable = chosen.Sum() > 0;
        for (int side = 0; side < 2; side++)
        {
            if (places[side] is not { } place)
                continue;
            ShowChosen(side, place.PartsList ?? []);
            m_obj_list[side].SetActive(true);
            m_text_list_title[side].text = new GarageTypeInfo(place.GarageType, place.GarageNumber).Name;
            m_text_count[side].Text = place.GarageCurrentCount.ToCommaString();
            m_text_max[side].Text = m_text_max_result[side].Text = place.GarageMaxCount.ToCommaString();
            // What leaves this side is taken off and what the other side gives is added: with 120
            // parts here, 3 chosen here and 1 chosen opposite, the result is 118.
            int result = place.GarageCurrentCount - chosen[side] + chosen[1 - side];
            m_text_count_result[side].Text = MenuUtility.GetColorText(
                result.ToCommaString(),
                result > place.GarageMaxCount ? "ff0000" : null
            );
            // Equal numbers going both ways leave the count as it is, so the result is hidden then
            // too, even though parts are chosen.
            foreach (
                GameObject shown in new[]
                {
                    m_text_count_result[side].GameObject,
                    m_text_max_result[side].GameObject,
                    m_obj_arrow_text_list[side],
                    m_obj_mark_text_list[side],
                }
            )
                shown.SetActive(result != place.GarageCurrentCount);
            m_obj_no_data[side].SetActive(chosen[side] == 0);
        }
        ShowArrow(chosen[0] > 0, chosen[1] > 0);
        ShowPlaceChoosers();
    }

    /// <summary>
    /// The sprite for a move is turned by half a circle when parts go to the left.
    /// </summary>
    private void ShowArrow(bool to_right, bool to_left)
    {
        if (to_right && to_left)
            return;
        m_obj_arrow.Sprite = m_sprite_arrow[to_right || to_left ? 0 : 1];
        m_obj_arrow.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, to_left ? MathF.PI : 0);
    }

    /// <summary>In rows of five.</summary>
    private void ShowChosen(int side, List<MenuUtility.ItemInfo> parts)
    {
        if (m_scroll_rect_list[side].GetComponent<ReuseScrollList>() is not { } list)
            return;
        // Twelve parts give three lines of 5, 5 and 2. The list counts lines, not parts.
        List<MenuUtility.ItemInfo[]> lines = [.. parts.Chunk(ICONS_A_LINE)];
        list.OnUpdateItemAction = (line, row) =>
        {
            if (line >= lines.Count)
                return;
            TypePlate.Arg arg = new()
            {
                InfoList = MenuUtility.GetItemIconInfoList([.. lines[line]], flag_non_active: false),
                Parent = row.Transform as RectTransform,
            };
            // Rows are reused while scrolling, so a plate that is already in the row gets the new
            // line instead of a second plate being laid over it.
            if (row.GetComponentInChildren<TypePlate>() is { } shown)
                shown.ChangePlate(arg);
            else
                TypePlate.Instantiate(arg);
        };
        list.ItemCount = lines.Count;
        list.ScrollPos = 1;
    }

    /// <summary>One side has the player's parts, the other one of the storages.</summary>
    private void ShowPlaceChoosers()
    {
        List<GarageTypeInfo> storages = [.. GarageTypeInfoList.Where(static place => place.GarageType == GarageType.Garage)];
        for (int i = 0; i < 2; i++)
        {
            var side = (ListType)i;
            if (m_move_info.GetGarageInfo(side) is not { } shown)
                continue;
            bool is_storage = shown.GarageType == GarageType.Garage;
            List<string> names = is_storage ? [.. storages.Select(static place => place.Name)] : [GarageTypeInfoList[0].Name];
            // The position among the storages alone, which is one less than the position in
            // GarageInfoList, because the player's parts come first there.
            int index = is_storage ? storages.FindIndex(place => place.GarageNumber == shown.GarageNumber) : 0;
            if (m_side_select[i].OrNull() is null)
                m_side_select[i] = SideSelect.Instantiate(new SideSelect.Arg(title: "", index, names, parent: m_obj_side_select[i]));
            // Also runs for a chooser that was just made, since the callback is given here and not
            // at creation. The side with the player's parts has one name and no callback; a choice
            // of storage 0 on the other side becomes place 1.
            m_side_select[i]
                ?.ChangeInfo(
                    title: "",
                    index,
                    names,
                    new_list: null,
                    flag_auto_change_index: true,
                    is_storage ? chosen => ChangePlace(side, 1 + chosen) : null
                );
        }
    }

    /// <summary>Parts go through the player's hands: there is no way from storage to storage.</summary>
    private void ChangePlace(ListType side, int place)
    {
        // Choosing the opposite place swaps the sides. Any other storage may leave two storages
        // facing each other, and then the opposite side falls back to place 0, the player's parts.
        // With places 0 and 2 shown, choosing 3 on the left gives 3 and 2 first, then 3 and 0.
        m_move_info.ChangeGarageType(side, place);
        if (
            m_move_info.GetGarageInfo(ListType.ListFrom)?.GarageType == GarageType.Garage
            && m_move_info.GetGarageInfo(ListType.ListTo)?.GarageType == GarageType.Garage
        )
            m_move_info.ChangeGarageType(1 - side, 0);
        UpdateView();
    }

    public void OnClickedButtonChangeList(int side)
    {
        // Has to be set before GetSelectGarageInfo, which reads it. It travels inside m_move_info,
        // so the item list can tell which side is being picked for.
        m_move_info.SelectTargetListType = (ListType)side;
        if (m_move_info.GetSelectGarageInfo() is not { } place)
            return;
        MenuInventoryList.ChangeScene(
            m_manager,
            MenuInventoryList.TabType.Garage,
            place.GarageType == GarageType.Garage
                ? MenuInventoryList.ListType.InventoryGarageOut
                : MenuInventoryList.ListType.InventoryGarageIn,
            place.PickedPosition,
            prev_manager: m_move_info
        );
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonChangeGarageType(int side)
    {
        MenuUtility.InstantiateSelectTextList(
            "TEXT_ID_SELECT_GARAGE_TYPE",
            [.. GarageTypeInfoList.Select(static place => place.Name)],
            index => ChangePlace((ListType)side, index),
            text_main: "",
            on_main: null,
            "TEXT_ID_CANCEL"
        );
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonExecute()
    {
        if (m_move_info.GetGarageInfo(ListType.ListFrom) is not { } left || m_move_info.GetGarageInfo(ListType.ListTo) is not { } right)
            return;
        List<SimpleInstanceItem> from_left = left.GetSimpleInstanceItemList(),
            from_right = right.GetSimpleInstanceItemList();
        if (from_left.Count + from_right.Count == 0)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The net number going right, negative when more parts come left. Comparing net numbers
        // lets two full places exchange equally many parts. With 498 of 500 on the left, 2 leaving
        // and 5 arriving, this is -3 and the left would have 501, so the move is refused.
        int to_right = from_left.Count - from_right.Count;
        if (left.GarageCurrentCount - to_right > left.GarageMaxCount || right.GarageCurrentCount + to_right > right.GarageMaxCount)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_CAUTION_STORAGE_OVER");
            return;
        }
        MenuUtility
            .InstantiateMessageBoxYesNo("TEXT_ID_CONFIRM_GARAGE", yes =>
            {
                if (!yes)
                    return;
                // The request names one storage and what goes in and out of it, so the lists
                // change places depending on which side the storage is. Two places of the same
                // kind send nothing.
                if (right.GarageType == GarageType.Garage && left.GarageType != GarageType.Garage)
                    Send(right.GarageNumber, from_left, from_right);
                else if (left.GarageType == GarageType.Garage && right.GarageType != GarageType.Garage)
                    Send(left.GarageNumber, from_right, from_left);
            })
            ?.TakeReturn();
    }

    private void Send(int storage, List<SimpleInstanceItem> to_storage, List<SimpleInstanceItem> out_of_storage) =>
        m_manager?.RequestStorageInOut(storage, to_storage, out_of_storage, is_moved =>
        {
            // The answer may come after the player has left the screen, when there is no view to
            // update.
            if (IsDestroyed)
                return;
            if (!is_moved)
            {
                // After a refusal the choice may no longer match what is there, so the tables and
                // counts are read again instead of being moved.
                SeeWhatIsLeft(storage);
                return;
            }
            // Both sides are needed, as one call moves one side's choice. The first call clears
            // its own PartsList and leaves the other side's for the second; UpdateView then finds
            // nothing chosen.
            m_move_info.OnExecuteMove(ListType.ListFrom);
            m_move_info.OnExecuteMove(ListType.ListTo);
            UpdateView();
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_MOVED_PARTS");
        });
}

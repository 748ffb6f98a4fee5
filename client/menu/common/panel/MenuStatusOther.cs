/*
 * Shows an item's attribute, a plate for its kind and its favourite mark, and lets the player
 * change the mark. Instantiate stores the argument and calls UpdateView, which redraws the three
 * from it; ChangeInfo swaps the item and does the same. A click on the mark opens a dialog, whose
 * OK leads to SetMark. That sends the request and redraws once it has succeeded.
 */
using Tavrin.Protocol;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

/// <summary>An item's attribute, its kind, and the player's own mark on it.</summary>
public sealed class MenuStatusOther : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusOther";

    /// <summary>
    /// The mark is shown only if FlagViewLock is set and the item has an instance id above 0.
    /// ChangeInfo copies the record with another item, so the flag and the parent stay.
    /// </summary>
    public sealed record Arg(MenuUtility.ItemInfo ItemInfo, bool FlagViewLock, RectTransform? Parent = null);

    [SceneData]
    private RectTransform m_obj_attribute_plate = null!;

    [SceneData]
    private GameObject m_obj_category = null!;

    [SceneData]
    private Image m_image_category = null!;

    [SceneData]
    private GameObject m_obj_favorite = null!;

    [SceneData]
    private Image m_image_favorite = null!;

    [SceneData]
    private GameObject m_obj_no_favorite_text = null!;
    private AttributeLayout? m_attribute;
    private Arg? m_arg;

    public static MenuStatusOther? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuStatusOther>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_arg = arg;
        made.UpdateView();
        return made;
    }

    public void ChangeInfo(MenuUtility.ItemInfo item_info)
    {
        if (m_arg is null)
            return;
        m_arg = m_arg with { ItemInfo = item_info };
        UpdateView();
    }

    public void UpdateView()
    {
        if (m_arg is not { } arg)
            return;
        ShowAttribute(MenuUtility.GetItemAttribute(arg.ItemInfo.ItemId));
        ShowCategory(arg.ItemInfo.ItemId);
        ShowMark(arg);
    }

    private void ShowAttribute(int attribute)
    {
        m_obj_attribute_plate.GameObject.SetActive(attribute != 0);
        // Made on the first call, even for attribute 0 with the plate hidden, and given a new
        // index from then on.
        if (m_attribute is null)
            m_attribute = AttributeLayout.Instantiate(
                new AttributeLayout.Arg(AttributeLayout.LayoutType.AttributeL, attribute, m_obj_attribute_plate)
            );
        else
            m_attribute.ChangeIndex(attribute, AttributeLayout.LayoutType.AttributeL);
        if (m_attribute is null)
            return;
        // Set anew on each call because the handler holds on to the attribute it was made with;
        // otherwise the dialog would explain that of an earlier item.
        m_attribute.OnClickEvent = () =>
        {
            MenuStatusDialog.Instantiate(new MenuStatusDialog.AttributeArg(attribute));
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Press);
        };
    }

    private void ShowCategory(int item_id)
    {
        int sub_category = ItemID.GetSubCategory(item_id);
        bool is_shown = sub_category is not (SUB_CATEGORY_MONEY_GEM or SUB_CATEGORY_MONEY_COIN or SUB_CATEGORY_MONEY_POINT);
        m_obj_category.SetActive(is_shown);
        if (is_shown)
            MenuUtility.LoadCategoryPlate(m_image_category, KindOf(item_id, sub_category));
    }

    /// <summary>
    /// A part, opened or not, takes the icon of its position on the machine. An unopened kit is
    /// kept out of that case by the condition and gets the icon of its sub-category.
    /// </summary>
    private static string KindOf(int item_id, int sub_category) =>
        ItemID.GetCategory(item_id) switch
        {
            CATEGORY_PARTS or CATEGORY_UNOPENED when sub_category != SUB_CATEGORY_UNOPENED_KIT =>
                SelectCategory.GetAssetNamePositionCategoryIcon(
                    MenuUtility.ConvertPostionIdToPositionCategoryIndex(MenuUtility.ConvertPartsIDtoPositionID(item_id))
                ),
            CATEGORY_EVOLUTION => "CM_IcnShard",
            _ => SelectCategory.GetAssetNameSubCategoryIcon(sub_category),
        };

    private void ShowMark(Arg arg)
    {
        bool is_shown = arg is { FlagViewLock: true, ItemInfo.InstanceId: > 0 };
        m_obj_favorite.SetActive(is_shown);
        if (!is_shown)
            return;
        // The mark's place in FavoriteList, not its value. Place 0 shows the text for no mark, 1
        // and up a sprite, and a value not in the list gives -1 and shows neither.
        int mark = Array.IndexOf(MenuUtility.FavoriteList, MenuUtility.GetFavorite(arg.ItemInfo.InstanceId));
        m_obj_no_favorite_text.SetActive(mark == 0);
        m_image_favorite.GameObject.SetActive(mark > 0);
        if (mark > 0)
            MenuUtility.LoadCommonSprite(m_image_favorite, MenuUtility.GetFavoriteSpriteName(mark));
    }

    public void OnClickedButtonFavorite()
    {
        if (m_arg?.ItemInfo is not { InstanceId: > 0 } item)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        int current = MenuUtility.GetFavorite(item.InstanceId);
        // The button's number picks from this list, so its order must match that of MarkButtons.
        // Button 0 gives the second entry of FavoriteList, and the last button gives 0.
        List<int> marks = [.. MenuUtility.FavoriteList.Skip(1), 0];
        CheckBox? choice = MenuSortSetting.MarkButtons(current);
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            "TEXT_ID_UI_TITLE_MARK",
            "TEXT_ID_OK",
            () => SetMark(item, marks[Math.Max(0, choice?.Chosen ?? 0)], current),
            "TEXT_ID_CANCEL",
            on_sub: null
        );
        dialog?.AddPartsObj(TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleL, "TEXT_ID_LOCK")));
        dialog?.AddPartsObj(choice);
    }

    /// <summary>
    /// Works on the item that was clicked, even if ChangeInfo has put another one on show while the
    /// dialog was open. Choosing the same mark sends no request.
    /// </summary>
    private void SetMark(MenuUtility.ItemInfo item, int mark, int current)
    {
        if (mark == current)
            return;
        MenuUtility.RequestFavorite(SceneStock.GetActiveSceneObject(), item.InstanceId, mark, done =>
        {
            if (!done)
                return;
            // Icons elsewhere are told even if this view has been closed before the answer came;
            // just the redraw below needs it alive. They get the place in the list, not the mark's
            // value.
            IconParts.ChangeMark(item.InstanceId, Array.IndexOf(MenuUtility.FavoriteList, mark));
            if (!IsDestroyed)
                UpdateView();
        });
    }
}

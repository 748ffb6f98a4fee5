/*
 * Runs the loads behind the icon's images, with one slot for each LoadIconType that holds the
 * routine and what it was asked for. Load lets a pending request for the same picture go on and
 * stops one for a different picture. Guarded wraps the loader's callback and uses the sprite only
 * while the icon id is the one the load began with. A slot is free when its Routine is null, which
 * the finishing callback sees to.
 */
namespace Tavrin.Client.Menu;

// Pictures come over several frames. Each image has one load at a time, and what comes for another item is thrown away.
public sealed partial class IconPartsSlave
{
    public enum LoadIconType
    {
        IconImage,
        IconImageExp,
        ImageExpPlate,
        ImageAttribute,
        ImagePackage,
        ImageLaserIcon,
        ImageFrame,
        ImageRare,
        /// <summary>
        /// The number of real types, which sizes the slot array. A new type goes above it and needs
        /// its own case in GetImage.
        /// </summary>
        Num,
        Invalid = -1,
    }

    private sealed class LoadRoutineInfo
    {
        public Routine? Routine;
        /// <summary>
        /// Together with the string this identifies the request: items use their id and "", common
        /// pictures use 0 and the file name.
        /// </summary>
        public int RequestedValueInt;
        public string RequestedValueString = "";
    }

    private readonly LoadRoutineInfo[] m_load_routine_info_list =
    [
        .. Enumerable.Range(0, (int)LoadIconType.Num).Select(_ => new LoadRoutineInfo()),
    ];

    public Image? GetImage(LoadIconType type) =>
        (
            type switch
            {
                LoadIconType.IconImage => m_icon_image,
                LoadIconType.IconImageExp => m_icon_image_exp,
                LoadIconType.ImageExpPlate => m_image_exp_plate,
                LoadIconType.ImageAttribute => m_attribute_image,
                LoadIconType.ImagePackage => m_package_image,
                LoadIconType.ImageLaserIcon => m_image_laser_icon,
                LoadIconType.ImageFrame => m_frame_image,
                LoadIconType.ImageRare => m_rare_image,
                _ => null,
            }
        ).OrNull();

    /// <summary>A common picture; tells whether it was put in.</summary>
    public void LoadImage(LoadIconType type, string file_name, Action<bool>? on_finished = null)
    {
        if (m_icon_id < 0)
        {
            // Without an item nothing is loaded. An image that already has a sprite is left as it
            // is, and only an empty one is hidden.
            if (GetImage(type) is { Sprite: null } empty)
                empty.GameObject.SetActive(false);
            on_finished?.Invoke(false);
            return;
        }
        Load(
            type,
            value: 0,
            file_name,
            (image, ended) => Guarded(image, take => MenuUtility.LoadCommonSprite(image, file_name, take, flag_auto_apply: false), ended),
            on_finished
        );
    }

    private void LoadItem(LoadIconType type, int item_id)
    {
        if (item_id <= 0)
        {
            SetActiveFalse(type);
            return;
        }
        Load(type, item_id, name: "", (image, ended) =>
            Guarded(image, take => MenuUtility.LoadIconSprite(image, item_id, m_sprite_type, take, flag_auto_apply: false), ended)
        );
    }

    private void Load(
        LoadIconType type,
        int value,
        string name,
        Func<Image, Action<bool>, Routine?> start,
        Action<bool>? on_finished = null
    )
    {
        if (GetImage(type) is not { } image)
            return;
        LoadRoutineInfo slot = m_load_routine_info_list[(int)type];
        if (slot.Routine is not null)
        {
            if (slot.RequestedValueInt == value && slot.RequestedValueString == name)
                return;
            Clear(slot);
        }
        slot.RequestedValueInt = value;
        slot.RequestedValueString = name;
        // The loader may call back before it returns. Storing its routine then would leave the
        // slot taken by a load that is over, and the next request for the same picture would be
        // ignored.
        bool has_ended = false;
        Routine? routine = start(image, applied =>
        {
            has_ended = true;
            slot.Routine = null;
            slot.RequestedValueInt = 0;
            slot.RequestedValueString = "";
            on_finished?.Invoke(applied);
        });
        if (!has_ended)
            slot.Routine = routine;
    }

    /// <summary>Puts the picture in only if the icon still shows the same item.</summary>
    private Routine? Guarded(Image image, Func<Action<Sprite?>, Routine?> load, Action<bool> ended)
    {
        // Remembered now, because the icon may have been given another item by the time the sprite
        // comes.
        int icon_id = m_icon_id;
        return load(sprite =>
        {
            bool applies = this != null && m_icon_id == icon_id && image.IsAlive();
            if (applies)
            {
                if (sprite is not null)
                    image.Sprite = sprite;
                image.GameObject.SetActive(sprite is not null);
            }
            ended(applies);
        });
    }

    /// <summary>
    /// Marks use no slot, so only the id check in Guarded keeps a late one out.
    /// </summary>
    private void ShowMark(Image? image, bool shows, string file_name)
    {
        if (!image.IsAlive())
            return;
        if (shows && m_icon_id >= 0)
            Guarded(image, take => MenuUtility.LoadCommonSprite(image, file_name, take, flag_auto_apply: false), static _ => { });
        else
            image.GameObject.SetActive(false);
    }

    public void SetActiveFalse(LoadIconType type)
    {
        GetImage(type)?.GameObject.SetActive(false);
        // As uint, Invalid (-1) becomes 4294967295, so one comparison rejects both ends of the
        // range.
        if ((uint)type < m_load_routine_info_list.Length)
            Clear(m_load_routine_info_list[(int)type]);
    }

    /// <summary>
    /// Frees the slot without calling the on_finished of the load that is given up.
    /// </summary>
    private static void Clear(LoadRoutineInfo slot)
    {
        MenuUtility.StopLoadSprite(ref slot.Routine);
        slot.RequestedValueInt = 0;
        slot.RequestedValueString = "";
    }

    private void StopLoads() => Array.ForEach(m_load_routine_info_list, Clear);
}

/*
 * Turns the one number that describes a station's look into pictures, and puts them on the screen
 * outside the map. ComposeIconID packs three part numbers into it; GetSymbolIconData takes it
 * apart again and looks each part up in its own list, giving null for a part that isn't there.
 * StationSymbolIconSetter.Instantiate finds or makes a mark under a node, gives it the catalogue
 * and has ChangeIcon fill its three images by way of Show, which hides an image that has no
 * picture.
 */
namespace Tavrin.Client.MapObject;

/// <summary>The pictures that a station's mark is put together from: a stand, a pin in it, and a sign on the stand.</summary>
public sealed class SymbolIconCatalog : EngineObject
{
    [SceneData]
    public sealed class IconData
    {
        public int ID;
        public Sprite? IconImage;
    }

    [SceneData]
    public sealed class PopularityData
    {
        public int Minimum;
        public Sprite? IconImage;
        public Color FontColor;
    }

    /// <summary>
    /// Stays null after a load that gave nothing, so the next use of Instance tries again.
    /// </summary>
    private static SymbolIconCatalog? s_instance;

    /// <summary>Ships with the game.</summary>
    public static SymbolIconCatalog? Instance =>
        s_instance ??= App.Current.Assets.TryLoad<SymbolIconCatalog>("MapObject/SymbolIconCatalog");

    [SceneData]
    private List<IconData> m_symbol_stand_icon_datas = [];

    [SceneData]
    private List<IconData> m_symbol_pin_icon_datas = [];

    [SceneData]
    private List<IconData> m_symbol_sub_icon_datas = [];

    /// <summary>By their least number of racers.</summary>
    [SceneData]
    private List<PopularityData> m_popularity_datas = [];

    /// <summary>
    /// Sub and pin have two decimal digits each, so both must lie in 0 to 99: stand 3, sub 12 and
    /// pin 5 give 31205, while a pin of 105 would spill into the sub.
    /// </summary>
    public static int ComposeIconID(int stand_icon_id, int sub_icon_id, int pin_icon_id) =>
        stand_icon_id * 10000 + sub_icon_id * 100 + pin_icon_id;

    /// <summary>
    /// For 31205 the stand is 3, the sub 312 - 300 = 12 and the pin 5.
    /// </summary>
    public static void DecomposeIconID(int symbol_icon_id, out int stand_icon_id, out int sub_icon_id, out int pin_icon_id) =>
        (stand_icon_id, sub_icon_id, pin_icon_id) = (
            symbol_icon_id / 10000,
            symbol_icon_id / 100 - symbol_icon_id / 10000 * 100,
            symbol_icon_id % 100
        );

    public void GetSymbolIconData(int symbol_icon_id, out IconData? stand, out IconData? sub, out IconData? pin)
    {
        DecomposeIconID(symbol_icon_id, out int stand_id, out int sub_id, out int pin_id);
        stand = GetStandIconData(stand_id);
        sub = GetSubIconData(sub_id);
        pin = GetPinIconData(pin_id);
    }

    public IconData? GetStandIconData(int id) => m_symbol_stand_icon_datas.Find(one => one.ID == id);

    public IconData? GetSubIconData(int id) => m_symbol_sub_icon_datas.Find(one => one.ID == id);

    public IconData? GetPinIconData(int id) => m_symbol_pin_icon_datas.Find(one => one.ID == id);

    /// <summary>
    /// The list must ascend by Minimum, as the search stops at the first entry above value: with 0,
    /// 10 and 50, a value of 12 gives the entry of 10. Null when even the first is above it.
    /// </summary>
    public PopularityData? GetPopularityIconData(int value) => m_popularity_datas.TakeWhile(one => one.Minimum <= value).LastOrDefault();
}

/// <summary>A station's mark outside the map.</summary>
public sealed class StationSymbolIconSetter : Component
{
    private const string TEMPLATE_PATH = "Menu/Ugc/StationSymbol";

    [SceneData]
    private Image m_stand_icon_image = null!;

    [SceneData]
    private Image m_pin_icon_image = null!;

    [SceneData]
    private Image m_sub_icon_image = null!;
    private SymbolIconCatalog m_icon_catalog = null!;

    /// <summary>Changes the mark that stands there, or puts one.</summary>
    public static StationSymbolIconSetter? Instantiate(SymbolIconCatalog? icon_catalog, int symbol_icon_id, Transform parent_node)
    {
        if (
            icon_catalog is null
            || (
                parent_node.GameObject.GetComponentInChildren<StationSymbolIconSetter>(true)
                ?? Widget.Make<StationSymbolIconSetter>(TEMPLATE_PATH, parent_node)
            )
                is not { } setter
        )
            return null;
        // ChangeIcon reads the catalogue without a null check, so it has to be set first.
        setter.m_icon_catalog = icon_catalog;
        setter.ChangeIcon(symbol_icon_id);
        return setter;
    }

    public void ChangeIcon(int symbol_icon_id)
    {
        m_icon_catalog.GetSymbolIconData(
            symbol_icon_id,
            out SymbolIconCatalog.IconData? stand,
            out SymbolIconCatalog.IconData? sub,
            out SymbolIconCatalog.IconData? pin
        );
        Show(m_stand_icon_image, stand?.IconImage);
        Show(m_sub_icon_image, sub?.IconImage);
        Show(m_pin_icon_image, pin?.IconImage);
    }

    internal static void Show(Image? image, Sprite? sprite)
    {
        if (!image.IsAlive())
            return;
        image.Sprite = sprite;
        image.Enabled = sprite is not null;
    }
}

/*
 * Loads the sprite of a PvP season into the Image beside it. SetSeasonId skips repeats, stops a
 * running load and starts LoadSprite with the prefix for its image type; UpdateAllSeasonImage does
 * this for a whole tree of objects.
 */
namespace Tavrin.Client.Menu;

/// <summary>A season's picture. Seasons without one of their own show the stand-by picture.</summary>
public sealed class MenuPvpSeasonImage : Component
{
    public enum ImageType
    {
        MenuHeader,
        MenuHeaderLogo,
        SeasonStartEndBg,
        SeasonStartEndLogo,
    }

    /// <summary>
    /// Indexed by ImageType, so the order must match the enum's.
    /// </summary>
    private static readonly string[] s_prefixes = ["header_", "header_logo_", "season_bg_", "season_logo_"];

    [SceneData]
    private ImageType m_image_type;
    private int m_season_id = -1;
    private Routine? m_load;

    public void SetSeasonId(int season)
    {
        // Without an Image the id isn't stored, so a later call with the same season tries again.
        if (season == m_season_id || GetComponent<Image>() is null)
            return;
        // Otherwise a slow load of the former season could still put its picture over the new one.
        MenuUtility.StopLoadSprite(ref m_load);
        m_season_id = season;
        LoadSprite(s_prefixes[(int)m_image_type], season);
    }

    public void LoadSprite(string prefix, int season)
    {
        if (GetComponent<Image>() is not { } image)
            return;
        // Hidden until a sprite has come. If the season has none, season 0 is loaded, and if that
        // fails too the image stays hidden.
        image.Enabled = false;
        m_load = MenuUtility.LoadPvpSeasonSprite(image: null, prefix, season, sprite =>
        {
            if (sprite is not null)
                Show(sprite);
            else
                m_load = MenuUtility.LoadPvpSeasonSprite(image: null, prefix, 0, Show);
        });

        void Show(Sprite? sprite)
        {
            if (IsDestroyed)
                return;
            image.Sprite = sprite;
            image.Enabled = sprite is not null;
        }
    }

    public static void UpdateAllSeasonImage(GameObject? root, int season)
    {
        if (!root.IsAlive())
            return;
        // Hidden images are included, so they are right when they are shown later.
        foreach (MenuPvpSeasonImage image in root.GetComponentsInChildren<MenuPvpSeasonImage>(includeInactive: true))
            image.SetSeasonId(season);
    }
}

/*
 * Loads the picture and mirror texture of a garage wallpaper by number and puts both in place.
 * Refresh and DirectChange go through readyApplyWallpaper, which runs update_LoadWallpaper as a
 * routine; only that routine applies a wallpaper and sets m_current_id. OnFirstFrame notes what
 * was there before the first load, and OnDestroyed stops the loader and puts it back.
 */
using System.Collections;
using System.Globalization;

namespace Tavrin.Client.Menu;

/// <summary>How a garage looks: its picture, and what machines mirror in it.</summary>
public sealed class PitboxWallpaperData : EngineObject
{
    [SceneData]
    private Texture? m_env_texture;

    [SceneData]
    private Sprite? m_wallpaper_sprite;
    public Texture? EnvTexture => m_env_texture;
    public Sprite? WallpaperSprite => m_wallpaper_sprite;
}

/// <summary>Dresses the picture beside it, and the machines in front of it, until it goes.</summary>
public sealed class MenuPitboxWallpaper : Component
{
    private const string BUNDLE_NAME = "Assets/Data/Bundle/xxxxx/Menu",
        ASSET_PATH_FORMAT = "Pitbox/Wallpaper_{0:D3}.asset";
    private const int Attempts = 3;

    [SceneData]
    private int m_direct_id = -1;
    private readonly ShaderTextureProperty m_env_texture = new("_tEnv");
    private PitboxWallpaperData? m_wallpaper_data;
    private Image? m_bg_image;
    private Sprite? m_default_image;
    private int m_current_id = -1;
    private Routine? m_loader;

    /// <summary>
    /// While m_direct_id is at its initial -1, number 0 is loaded.
    /// </summary>
    public void Refresh() => readyApplyWallpaper(Math.Max(m_direct_id, 0));

    public void DirectChange(int wallpaper_id) => readyApplyWallpaper(wallpaper_id);

    protected override void OnFirstFrame()
    {
        m_env_texture.Capture();
        m_bg_image = GetComponent<Image>();
        m_default_image = m_bg_image?.Sprite;
        Refresh();
    }

    protected override void OnDestroyed()
    {
        m_loader?.Stop();
        m_env_texture.Restore();
        if (m_bg_image != null)
            m_bg_image.Sprite = m_default_image;
    }

    private void readyApplyWallpaper(int new_id)
    {
        // m_current_id changes only once a wallpaper is applied, so asking again for one that is
        // still loading starts its load afresh.
        if (new_id == m_current_id)
            return;
        // An older load left running could finish last and cover the newer choice.
        m_loader?.Stop();
        m_loader = StartRoutine(update_LoadWallpaper(new_id));
    }

    private IEnumerator update_LoadWallpaper(int wallpaper_id)
    {
        // Number 7 gives Pitbox/Wallpaper_007.asset.
        string file = string.Format(CultureInfo.InvariantCulture, ASSET_PATH_FORMAT, wallpaper_id);
        for (int i = 0; i < Attempts; i++)
        {
            if (SceneStock.GetActiveSceneObject()?.LoadFromAssetBundle<PitboxWallpaperData>(BUNDLE_NAME, file) is not { } request)
                yield break;
            while (!request.is_completed)
                yield return null;
            if (request.asset is not { } data)
                yield break;
            // Data whose mirror texture is still null is asked for again after a second, with
            // three tries at most; a missing asset ends the routine at once.
            if (data.EnvTexture != null)
            {
                m_wallpaper_data = data;
                break;
            }
            yield return new WaitSeconds(1);
        }
        if (m_wallpaper_data is null)
            yield break;
        m_current_id = wallpaper_id;
        m_env_texture.Value = m_wallpaper_data.EnvTexture;
        m_env_texture.Apply();
        // A wallpaper without a picture of its own shows the image found at the start.
        if (m_bg_image != null)
            m_bg_image.Sprite = m_wallpaper_data.WallpaperSprite.OrNull() ?? m_default_image;
    }
}

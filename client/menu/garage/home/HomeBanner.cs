/*
 * Shows the home screen's banners of one type in turn. Setup filters the list by type and opening
 * time, starts loading each picture and draws what has arrived. Two images share the work: a turn
 * plays the animation between the banner at the prev index and the one at the next index. OnUpdate
 * turns by the clock and OnFlickBanner by hand, both through Turn, which moves the indices,
 * redraws and restarts the wait. Until Setup has run the list is null, no turn happens and a click
 * is ignored.
 */
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What is on now, one picture after the other; a tap goes there.</summary>
public sealed class HomeBanner : Component
{
    private sealed class BannerInfo(Banner banner)
    {
        public readonly Banner BannerData = banner;
        /// <summary>
        /// Null until the loader has delivered it; Show keeps the image hidden for that long.
        /// </summary>
        public Sprite? Sprite;
    }

    private const int ChangeBannerSecond = 3,
        TURN_LAYER = 1;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Image m_image_banner_prev = null!;

    [SceneData]
    private Image m_image_banner_next = null!;

    [SceneData]
    private GameObject m_obj_banner_navi_on = null!;

    [SceneData]
    private GameObject m_obj_banner_navi_off = null!;
    private List<BannerInfo>? m_sprite_list_banner;
    private int m_select_index_banner_prev,
        m_select_index_banner_next;
    private long m_change_banner_unixtime;

    /// <summary>
    /// A time of 0 leaves that end unlimited, and both limits are inclusive: a banner from 100 to
    /// 200 is open at 100 and at 200, but not at 201.
    /// </summary>
    public static bool IsOpen(Banner banner, long now) =>
        (banner.openedTime == 0 || now >= banner.openedTime) && (banner.closedTime == 0 || banner.closedTime >= now);

    protected override void OnEnabled()
    {
        m_change_banner_unixtime = TimeUtility.GetNowUnixTime();
        m_animator.Play("Banner_L", TURN_LAYER, 1);
    }

    public void Setup(BannerList? banner_list, int baner_type)
    {
        long now = m_change_banner_unixtime = TimeUtility.GetNowUnixTime();
        List<BannerInfo> shown = m_sprite_list_banner = [
            .. (banner_list.OrNull()?.List ?? [])
                .Where(banner => banner.bannerType == baner_type && IsOpen(banner, now))
                .Select(static banner => new BannerInfo(banner)),
        ];
        m_select_index_banner_prev = m_select_index_banner_next = 0;
        // Loops over a copy, as a failed load removes its entry, and a callback that came at once
        // would change the list under the loop. Each callback keeps the list of its own Setup, so
        // a late one removes nothing from a newer list.
        foreach (BannerInfo info in shown.ToArray())
            MenuUtility.LoadHomeBannerCreativeSprite(image: null, info.BannerData.image, sprite =>
            {
                if (IsDestroyed)
                    return;
                info.Sprite = sprite;
                if (sprite == null)
                {
                    shown.Remove(info);
                    m_select_index_banner_prev = m_select_index_banner_next = 0; // it may have been its turn
                }
                UpdateView();
                m_change_banner_unixtime = TimeUtility.GetNowUnixTime();
            });
        UpdateView();
    }

    public void UpdateView()
    {
        if (MenuTutorialManager.CheckBeginner())
        {
            GameObject.SetActive(false);
            return;
        }
        bool has_prev = Show(m_image_banner_prev, m_select_index_banner_prev),
            has_next = Show(m_image_banner_next, m_select_index_banner_next);
        GameObject.SetActive(has_prev || has_next);
        MenuUtility.UpdateViewNavi(
            m_obj_banner_navi_on,
            m_obj_banner_navi_off,
            m_sprite_list_banner?.Count ?? 0,
            m_select_index_banner_next
        );
    }

    private bool Show(Image image, int index)
    {
        // Without a list the comparison is false, so no list, an index past the end and a picture
        // still loading all hide the image.
        Sprite? sprite = index < m_sprite_list_banner?.Count ? m_sprite_list_banner[index].Sprite.OrNull() : null;
        image.GameObject.SetActive(sprite is not null);
        if (image.GetComponent<ButtonEx>() is { } button)
            button.IsEnableFlick = sprite is not null;
        if (sprite is not null)
            image.Sprite = sprite;
        return sprite is not null;
    }

    protected override void OnUpdate()
    {
        // The gap must exceed ChangeBannerSecond: changed at 10, the banner still stands at 13 and
        // turns at 14.
        long now = TimeUtility.GetNowUnixTime();
        if (m_image_banner_next.GetComponent<ButtonEx>() is { IsPressed: true })
            m_change_banner_unixtime = now; // not under a finger, that would open or swipe another one
        else if (m_sprite_list_banner is { Count: > 1 } && now - m_change_banner_unixtime > ChangeBannerSecond)
            Turn(1);
    }

    private void Turn(int way)
    {
        if (m_sprite_list_banner is not { Count: > 1 } list)
            return;
        m_animator.Play(way > 0 ? "Banner_R" : "Banner_L", TURN_LAYER);
        m_select_index_banner_prev = m_select_index_banner_next;
        // Wraps at both ends: of three banners, 2 + 1 leads to 0 and 0 - 1 leads to 2.
        int next = m_select_index_banner_next + way;
        m_select_index_banner_next =
            next < 0 ? list.Count - 1
            : next >= list.Count ? 0
            : next;
        UpdateView();
        m_change_banner_unixtime = TimeUtility.GetNowUnixTime();
    }

    public void OnFlickBanner(Vector2 way)
    {
        // Ignores flicks that are higher than wide: (30, -10) gives 100 <= 900 and goes back by
        // one, (10, 30) does nothing.
        if (m_sprite_list_banner is not null && way.Y * way.Y <= way.X * way.X)
            Turn(way.X > 0 ? -1 : 1);
    }

    public void OnClickButtonBanner()
    {
        if (m_select_index_banner_next >= (m_sprite_list_banner?.Count ?? 0))
            return;
        string link = m_sprite_list_banner![m_select_index_banner_next].BannerData.changeScene;
        if (MenuTutorialManager.OnClickedButtonLock(MenuTutorialManager.ConvertSceneIdToButtonId(link)))
            return;
        if (Footer.ChangeScene(link))
            SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}

/*
 * Decides how the shop is left, depending on who opened it: FooterLook prepares the footer's back
 * key and scene buttons, and OnClickedButtonClose leads to the matching screen. Both rely on
 * m_shop_type and m_prev_manager, so Gather must have set them first.
 */
namespace Tavrin.Client.Menu;

// The way back to whoever opened the shop.
public sealed partial class MenuShopTop
{
    /// <summary>
    /// A shop opened from the footer gets no back action and the escape flag instead; the other
    /// types are the reverse.
    /// </summary>
    private Footer.ChangeSelectInfo FooterLook() =>
        new(Footer.TopModeButtonType.Shop)
        {
            on_back = m_shop_type == ShopType.Footer ? null : OnClickedButtonClose,
            flag_esc_home = m_shop_type == ShopType.Footer,
            prev_clicked_change_scene_button = m_prev_manager is MenuUpgradeList.ParamInfo { Manager: { } manager } slots
                ? go =>
                {
                    manager.SceneObject = m_scene_object; // the screen of the build has gone
                    manager.OnPrevClickedChangeSceneButton(go, "TEXT_ID_CONFIRM_CHANGE_SCENE_EQUIP", slots.MachineSetting);
                }
                : null,
        };

    public void OnClickedButtonClose()
    {
        switch (m_shop_type)
        {
            case ShopType.Labo:
                m_scene_object.ChangeScene(SceneID.LaboTop, m_prev_manager);
                break;
            case ShopType.Pvp:
                MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp, prev_manager: m_prev_manager);
                break;
            // With a caller of another type the cast passes null on instead of throwing.
            case ShopType.Tradition or ShopType.Awakening:
                WorkshopRoads.ReturnFromShop(m_shop_type, m_prev_manager as MenuWorkshopSelectItem.SelectInfo);
                break;
            // Upgrade and Dressup end up here, so m_prev_manager alone tells where to go.
            default:
                WaysOfParts.Return(m_prev_manager);
                break;
        }
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);
    }
}

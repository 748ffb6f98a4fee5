/*
 * Loads the picture of a banner's item and tells when the wait for it is over. Prepare can be
 * polled with the same id: the first call starts the load, and the result is true once the load
 * has called back or the deadline has passed.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Ui;

/// <summary>The trophy or the name plate that a banner tells of.</summary>
public sealed class TitlePicture : Component, IBannerPicture
{
    [SceneData]
    private Image m_trophy = null!,
        m_plate = null!;
    private int m_item_id;
    private double m_ready_at;

    public bool Prepare(int item_id)
    {
        if (item_id != m_item_id)
        {
            m_item_id = item_id;
            // Set before the load, so that Take can clear it even if it is called at once.
            m_ready_at = App.Current.Clock.UnscaledTime + AssetBundleStock.SECONDS_FOR_PICTURES;
            bool is_plate = ItemID.GetSubCategory(item_id) == Item.SUB_CATEGORY_KEY_ITEM_MY_PLATE;
            GameObject.SetActive(item_id != 0);
            m_trophy.GameObject.SetActive(false); // the one before
            m_plate.GameObject.SetActive(false);
            m_trophy.Transform.Parent!.GameObject.SetActive(!is_plate);
            m_plate.Transform.Parent!.GameObject.SetActive(is_plate);
            if (is_plate)
                ItemSprites.LoadMyPlate(m_plate, item_id, IconSpriteType.Small, Take);
            else
                ItemSprites.LoadTrophy(m_trophy, item_id, IconSpriteType.Small, Take);
        }
        return App.Current.Clock.UnscaledTime >= m_ready_at;

        void Take(Sprite? _)
        {
            // A picture that comes late for an earlier id must not end the wait for the present
            // one.
            if (item_id == m_item_id)
                m_ready_at = 0;
        }
    }
}

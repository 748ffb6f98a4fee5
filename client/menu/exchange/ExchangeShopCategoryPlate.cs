/*
 * Draws one category as a banner, either on a new plate that Instantiate makes from the resource
 * path or on one that a screen already holds, with SetupPlate doing the filling in both cases.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A category's banner, with the time that is left if it ends soon.</summary>
public sealed class ExchangeShopCategoryPlate : Component
{
    public const string RESOURCE_PATH = "Menu/ExchangeShop/ExchangeShopCategoryPlate";
    /// <summary>
    /// In seconds, 8,640,000: a category with 30 days left shows its time, one with 200 days left
    /// does not.
    /// </summary>
    private const long SOON = 100 * 24 * 60 * 60;

    [SceneData]
    private Image m_creative_image = null!;

    [SceneData]
    private ButtonEx m_plate_button = null!;

    [SceneData]
    private Label m_limit_text = null!;

    [SceneData]
    private GameObject m_limit_text_obj = null!;

    public static ExchangeShopCategoryPlate? Instantiate(ExchangeCategory? category, Action? on_clicked)
    {
        ExchangeShopCategoryPlate? made = Widget.Make<ExchangeShopCategoryPlate>(RESOURCE_PATH);
        made?.SetupPlate(category, on_clicked);
        return made;
    }

    /// <summary>Without an action it only informs.</summary>
    public void SetupPlate(ExchangeCategory? category, Action? on_clicked)
    {
        // A plate that is used again then keeps its former picture, action and time.
        if (category is null)
            return;
        MenuUtility.LoadExchangeShopCreativeSprite(m_creative_image, category.categoryImage);
        m_plate_button.Clicked.SetListener(on_clicked);
        m_plate_button.Enabled = on_clicked is not null;
        bool ends_soon = MenuUtility.GetLeftLimitSecond(category.endAt) < SOON;
        m_limit_text_obj.SetActive(ends_soon);
        Countdown.Show(m_limit_text, category.endAt);
    }
}

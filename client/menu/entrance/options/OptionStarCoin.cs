/*
 * Shows the player's bought, free and total star coins, each read from the money list and written
 * with separators.
 */
namespace Tavrin.Client.Menu;

/// <summary>How many star coins were bought, and how many were given.</summary>
[SceneBehaviour]
public sealed class OptionStarCoin : Component
{
    [SceneData]
    private Label m_bought_star_coin_text = null!;

    [SceneData]
    private Label m_free_star_coin_text = null!;

    [SceneData]
    private Label m_total_star_coin_text = null!;

    private readonly ItemListMoney m_money = UserDataHolder.ItemListMoney;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        OptionFooter.Show(scene);
        Show();
    }

    /// <summary>
    /// Runs at the start and again when the screen returns to the front, so amounts that changed in
    /// the same money list meanwhile are shown anew.
    /// </summary>
    [CalledOnSceneFront]
    private void Show()
    {
        m_bought_star_coin_text.Text = m_money.BoughtStarCoin.ToCommaString();
        m_free_star_coin_text.Text = m_money.FreeStarCoin.ToCommaString();
        m_total_star_coin_text.Text = m_money.StarCoin.ToCommaString();
    }
}

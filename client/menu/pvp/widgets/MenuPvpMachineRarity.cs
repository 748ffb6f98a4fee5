/*
 * Shows a rarity as one of a row of sprites, with an extra glow from BRIGHT_FROM up, and hides
 * itself in a promotion series or for a negative rarity.
 */
namespace Tavrin.Client.Menu;

/// <summary>How rare a rival's machine is. In a promotion series nobody knows.</summary>
public sealed class MenuPvpMachineRarity : Component
{
    private const int BRIGHT_FROM = 13;

    [SceneData]
    private GameObject m_image_aurora = null!;

    [SceneData]
    private Sprite[] m_rarity_sprites = [];

    [SceneData]
    private Image m_image = null!;

    public void SetRarity(bool promoted, int rarity)
    {
        GameObject.SetActive(!promoted && rarity >= 0);
        // Rarity 1 is the first sprite. Zero or a number beyond the list keeps the sprite that was
        // there.
        if (rarity >= 1 && rarity <= m_rarity_sprites.Length)
            m_image.Sprite = m_rarity_sprites[rarity - 1];
        m_image_aurora.SetActive(rarity >= BRIGHT_FROM);
    }
}

namespace Tavrin.Client.Menu;

/// <summary>The lane on which a machine starts.</summary>
public sealed class MenuPvpLaneNumber : Component
{
    /// <summary>By lane; none for 0.</summary>
    [SceneData]
    private Sprite?[] m_lane_sprite_list = [];

    public void SetLaneNumber(int lane)
    {
        Sprite? sprite = m_lane_sprite_list.ElementAtOrDefault(lane);
        GameObject.SetActive(sprite is not null);
        if (sprite is not null && GetComponent<Image>() is { } image)
            image.Sprite = sprite;
    }
}

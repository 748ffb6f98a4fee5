namespace Tavrin.Client.Ui;

/// <summary>Shows one sprite of a list: a rank, a type, a state.</summary>
public sealed class UIImageContainer : Component
{
    [SceneData]
    private Image m_image_box = null!;

    [SceneData]
    private List<Sprite?> m_image_list = [];

    [SceneData]
    private int m_index = -1;

    public int Count => m_image_list.Count;

    /// <summary>-1 shows nothing.</summary>
    public int Index
    {
        get => m_index;
        set
        {
            value = Math.Clamp(value, -1, m_image_list.Count - 1);
            if (m_index == value)
                return;
            m_index = value;
            m_image_box.Sprite = value < 0 ? null : m_image_list[value];
        }
    }

    protected override void OnCreated()
    {
        m_index = Math.Clamp(m_index, -1, m_image_list.Count - 1);
        if (m_index >= 0)
            m_image_box.Sprite = m_image_list[m_index];
    }

    /// <summary>Shown when the index changes next.</summary>
    public void SetImage(int index, Sprite? sprite)
    {
        if ((uint)index < m_image_list.Count)
            m_image_list[index] = sprite;
    }

    public void ReplaceImage(IEnumerable<Sprite?> list) => m_image_list = [.. list];
}

/// <summary>Lets events of a scene choose the picture of a container.</summary>
public sealed class UIImageContainerAdapter : Component
{
    [SceneData]
    private UIImageContainer? m_target_container;

    public void ChangeImage(int index)
    {
        if (m_target_container.IsAlive())
            m_target_container.Index = index;
    }
}

/// <summary>Pictures that several containers share.</summary>
public sealed class UIImageCatalog : DataAsset
{
    [SceneData]
    public List<Sprite?> ImageList = [];
}

/// <summary>Fills the container beside it from a catalogue.</summary>
public sealed class UIImageContainerCatalog : Component
{
    [SceneData]
    private UIImageCatalog? m_catalog;

    [SceneData]
    private int m_initial_index = -1;

    [SceneData]
    private bool m_with_initial_index;

    protected override void OnCreated()
    {
        if (m_catalog is null || GetComponent<UIImageContainer>() is not { } container)
            return;
        container.ReplaceImage(m_catalog.ImageList);
        if (m_with_initial_index)
            container.Index = m_initial_index;
    }
}

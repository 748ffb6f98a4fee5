/*
 * Shows a player's face from one id text that holds both picture and background colour.
 * UgcUserIcon is the holder that sits on a place in the layout; the drawing is done by a
 * UgcUserIconSlave, which it takes from UgcUserIconSlavePool on its first frame and gives back
 * when released or destroyed. An id set before the slave exists waits in m_pending and is applied
 * on that first frame. The pool parks returned slaves, hidden, under a transform of its own and
 * hands them out again before making new ones.
 */
namespace Tavrin.Client.Menu;

/// <summary>A player's face on a colour. The text that says which: picture number x 100 + colour.</summary>
public sealed class UgcUserIcon : Component
{
    private const int kDefaultBgID_White = 1,
        kIDSplitValue = 100;
    private UgcUserIconSlavePool? m_icon_slave_pool;
    private UgcUserIconSlave? m_slave;
    private string? m_pending;
    /// <summary>
    /// The text last applied to the slave. It survives hiding, so the same face can come back
    /// without a load.
    /// </summary>
    private string m_user_icon_id = "";

    public static void DecomposeUserIconID(string? user_icon_id, out int icon_id, out int bg_id)
    {
        // The last two digits are the colour and the rest is the picture: "0000001203" is 1203, so
        // picture 12 and colour 3. A failed parse leaves value at 0, so null, empty or unreadable
        // text ends as picture 0 on colour 1, like zero and negative numbers.
        _ = long.TryParse(user_icon_id, out long value);
        (icon_id, bg_id) = value < 1 ? (0, kDefaultBgID_White) : ((int)(value / kIDSplitValue), (int)(value % kIDSplitValue));
    }

    /// <summary>
    /// Picture 12 and colour 3 give "0000001203". The colour must stay within 0 to 99, since D2
    /// pads but does not cut, and a third digit would shift the picture number. The pair 0, 0
    /// becomes "0", which DecomposeUserIconID reads back as colour 1.
    /// </summary>
    public static string ComposeUserIconID(int icon_id, int bg_id) => icon_id == 0 && bg_id == 0 ? "0" : $"{icon_id:D8}{bg_id:D2}";

    public static UgcUserIcon Instantiate(Transform pos, UgcUserIconSlavePool? pool = null)
    {
        UgcUserIcon made = pos.GameObject.AddComponent<UgcUserIcon>();
        made.m_icon_slave_pool = pool;
        return made;
    }

    public int Id
    {
        get => m_slave.OrNull()?.Id ?? 0;
        set
        {
            if (m_slave.IsAlive())
                m_slave.Id = value;
        }
    }
    public int BackGroundId
    {
        get => m_slave.OrNull()?.BackgroundId ?? 0;
        set
        {
            if (m_slave.IsAlive())
                m_slave.BackgroundId = value;
        }
    }

    protected override void OnFirstFrame()
    {
        // A slave already placed below this object is preferred, even an inactive one; the pool is
        // asked when there is none.
        m_slave = GetComponentInChildren<UgcUserIconSlave>(true)
            ?? (m_icon_slave_pool ??= DataAsset.Get<UgcUserIconSlavePool>()).Get(Transform);
        // Must come after m_slave is set, or SetUserIconId would put the text back into waiting.
        if (m_pending is { } waiting)
            SetUserIconId(waiting);
        m_pending = null;
    }

    /// <summary>Nothing is loaded again for the same face.</summary>
    public void SetUserIconId(string? user_icon_id)
    {
        user_icon_id ??= "";
        if (!m_slave.IsAlive())
        {
            m_pending = user_icon_id;
            return;
        }
        // An empty text hides the face but leaves m_user_icon_id alone. A real text shows the
        // slave again, even when it is the same one and the load is skipped.
        m_slave.GameObject.SetActive(user_icon_id.Length > 0);
        if (user_icon_id.Length == 0 || user_icon_id == m_user_icon_id)
            return;
        DecomposeUserIconID(user_icon_id, out int icon_id, out int bg_id);
        m_slave.Id = icon_id;
        m_slave.BackgroundId = bg_id;
        m_user_icon_id = user_icon_id;
    }

    public void Release()
    {
        if (m_slave.IsAlive())
            (m_icon_slave_pool ?? DataAsset.Get<UgcUserIconSlavePool>()).Release(m_slave);
        // Forgetting the slave keeps a second call, such as OnDestroyed after an explicit Release,
        // from pushing it into the pool twice.
        m_slave = null;
        m_pending = null;
        m_user_icon_id = "";
    }

    protected override void OnDestroyed() => Release();
}

/// <summary>Draws a face; goes from one place to the next as lists scroll.</summary>
public sealed class UgcUserIconSlave : Component
{
    private const string TEMPLATE_PATH = "Menu/Common/MyIcon";

    [SceneData]
    private UIImageContainer m_background_image = null!;

    [SceneData]
    private Image m_main_image = null!;
    private Routine? m_loading;
    private int m_id,
        m_background_id;

    public static UgcUserIconSlave? Instantiate(Transform parent) => Widget.Make<UgcUserIconSlave>(TEMPLATE_PATH, parent);

    public int Id
    {
        get => m_id;
        set
        {
            m_id = value;
            // The earlier load is stopped first; a slow picture of the previous player could
            // otherwise land on top of the new one.
            MenuUtility.StopLoadSprite(ref m_loading);
            m_loading = MenuUtility.LoadUserIconSprite(m_main_image, value, _ => m_loading = null);
        }
    }

    public int BackgroundId
    {
        get => m_background_id;
        set
        {
            m_background_id = value;
            m_background_image.Index = value;
        }
    }

    protected override void OnDestroyed() => MenuUtility.StopLoadSprite(ref m_loading);
}

/// <summary>Faces that nobody shows at the moment.</summary>
public sealed class UgcUserIconSlavePool : DataAsset
{
    private readonly Stack<UgcUserIconSlave> m_pooled_icons = new();
    private Transform? m_pool_transform;

    /// <summary>Lives as long as the stations do.</summary>
    private Transform? PoolTransform =>
        m_pool_transform.OrNull() ?? (m_pool_transform = GameObjectStorage.GetTagObjectTransform(SceneCategoryTagDefines.Ugc));

    public UgcUserIconSlave? Get(Transform parent)
    {
        // A popped slave that has been destroyed in the meantime compares equal to null and is
        // dropped for a new one.
        if (!m_pooled_icons.TryPop(out UgcUserIconSlave? slave) || slave == null)
            return UgcUserIconSlave.Instantiate(parent);
        slave.Transform.SetParent(parent, keepWorldPlacement: false);
        slave.GameObject.SetActive(true);
        return slave;
    }

    public void Release(UgcUserIconSlave slave)
    {
        // Without a parking place the slave is left as it is and not pooled.
        if (slave.IsDestroyed || PoolTransform is not { } parking)
            return;
        slave.GameObject.SetActive(false);
        // Setting Id also stops a load still running for the former face, so it cannot finish on a
        // parked slave.
        slave.Id = -1;
        slave.BackgroundId = -1;
        slave.Transform.SetParent(parking, keepWorldPlacement: false);
        m_pooled_icons.Push(slave);
    }
}

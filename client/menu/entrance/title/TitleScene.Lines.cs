namespace Tavrin.Client.Menu;

public sealed partial class TitleScene
{
    /// <summary>Program, server and assets in one line; new ones may arrive while it is shown.</summary>
    internal struct DisplayVersion
    {
        private int m_server_version;
        private ulong m_asset_version;
        private string? m_string;

        public (bool is_changed, string text) GetString(AssetBundleStock asset_bundle_stock)
        {
            int server = CacheDataHolder.Version.ServerVersion;
            ulong assets = asset_bundle_stock.GetCacheVersion();
            if (m_string is not null && (server, assets) == (m_server_version, m_asset_version))
                return (false, m_string);
            m_server_version = server;
            m_asset_version = assets;
            m_string = $"{RomData.MajorVersion}.{RomData.ApplicationVersion}.{RomData.PatchVersion}.{server}.{assets}";
            return (true, m_string);
        }
    }

    [SceneData]
    private Label m_user_id_text = null!;

    [SceneData]
    private Label m_version_text = null!;

    [SceneData]
    private Label m_user_name_text = null!;

    [SceneData]
    private Image m_start_button_image = null!;

    /// <summary>For a new player, for a known one.</summary>
    [SceneData]
    private Sprite[] m_start_button_sprite = [];

    private DisplayVersion m_displayVersion;
    private long? m_contact_id;
    private string m_user_name = "";
    private bool? m_is_prev_exist_user;

    public Label User_id_text
    {
        get => m_user_id_text;
        set => m_user_id_text = value;
    }

    private void UpdateVersion()
    {
        (bool is_changed, string text) = m_displayVersion.GetString(m_asset_stock);
        if (is_changed)
            m_version_text.Text = TextTable.GetText("TEXT_ID_TITLE_VERSION", text);
    }

    private void UpdatePlayer()
    {
        if (AccountRecord.IsLoading)
            return;
        if (HTTPQueue.GetAccountRecord()?.ContactID is { } contact_id && contact_id != m_contact_id)
        {
            m_contact_id = contact_id;
            m_user_id_text.Text = TextTable.GetText("TEXT_ID_TITLE_USER_ID", contact_id.ToCommaString());
        }
        bool is_known = AccountRecord.Exists();
        if (!is_known && m_contact_id is not null)
        {
            m_contact_id = null; // the player begins anew
            m_user_name = m_user_name_text.Text = m_user_id_text.Text = "";
        }
        CacheDataUserName name = CacheDataHolder.UserName;
        if (is_known && name.UserName != m_user_name && name.IsCached())
        {
            m_user_name = name.UserName;
            m_user_name_text.Text = TextTable.GetText("TEXT_ID_TITLE_USER_NAME", m_user_name);
        }
        if (is_known == m_is_prev_exist_user)
            return;
        m_is_prev_exist_user = is_known;
        m_start_button_image.Enabled = true;
        if (m_start_button_sprite.Length > 1)
            m_start_button_image.Sprite = m_start_button_sprite[is_known ? 1 : 0];
    }
}

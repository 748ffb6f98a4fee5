/*
 * Takes a new racer name from an input field, checks its length and sends it to the server. The
 * user info is refreshed, the name cached, the listener told and the panel destroyed only in the
 * success handler, so a failed request triggers none of these.
 */
namespace Tavrin.Client.Menu;

/// <summary>A panel on which the player writes another racer name. It goes once the server has it.</summary>
public sealed class OptionUserNameEdit : Component
{
    private const int NAME_MAX = 10;

    [SceneData]
    private InputField m_input_field = null!;
    private readonly UserInfo m_user_info = UserDataHolder.UserInfo;

    protected override void OnFirstFrame()
    {
        m_input_field.MaxLength = NAME_MAX;
        m_input_field.Entered.AddListener(SoundStock.OnEntered);
        m_input_field.Entered.AddListener(OnOk);
    }

    public Action<string>? OnChanged { get; set; }

    public static OptionUserNameEdit? Open() => OwnDialog.Open<OptionUserNameEdit>("Menu/Option/OptionUserNameEdit");

    public void OnOk()
    {
        string name = m_input_field.Text;
        // Length counts UTF-16 units: 1 to 10 pass, while 0 or 11 brings the error box and empties
        // the field.
        if (name.Length is < 1 or > NAME_MAX)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_RACER_CREATE_NAME_ERROR", flag_error_se: true);
            m_input_field.Text = "";
            return;
        }
        HTTPQueue
            .Enqueue(Api.UserUpdateUserName, new() { name = name })
            .OnSuccess.AddListener(_ =>
            {
                m_user_info.SetDirty();
                m_user_info.Synchronize();
                MenuUtility.CacheUserName(name);
                OnChanged?.Invoke(name);
                // The panel may already be gone when the answer comes, hence OrNull before its
                // GameObject is read.
                Destroy(this.OrNull()?.GameObject);
            });
    }
}

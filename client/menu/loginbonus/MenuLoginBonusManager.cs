using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The gifts for coming by, as the server counts the days.</summary>
public sealed class MenuLoginBonusManager
{
    private bool m_flag_request;

    public List<LoginBonus>? LoginBonusList { get; private set; }
    public SceneObject? SceneObject { get; set; }

    public static MenuLoginBonusManager GetInstance() => new();

    public void RequestLoginBonus(Action<bool>? on_recieved)
    {
        if (m_flag_request || SceneObject == null)
        {
            on_recieved?.Invoke(false);
            return;
        }
        m_flag_request = true;
        SceneObject!.Send<ApiTavrinResponseLoginBonusLogin>("loginBonus/login", null, answer =>
        {
            m_flag_request = false;
            if (answer is not null) LoginBonusList = [.. answer.loginBonusList ?? []];
            on_recieved.SafeInvoke(answer is not null);
        });
    }
}

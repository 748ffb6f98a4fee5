/*
 * Asks the server for the login bonuses and keeps them in LoginBonusList, which is null until an
 * answer has been stored and empty, not null, when that answer carries no list.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The gifts for coming by, as the server counts the days.</summary>
public sealed class MenuLoginBonusManager
{
    private readonly SingleRequest m_requests = new();

    public List<LoginBonus>? LoginBonusList { get; private set; }
    public SceneObject? SceneObject { get; set; }

    public static MenuLoginBonusManager GetInstance() => new();

    public void RequestLoginBonus(Action<bool>? on_recieved) =>
        m_requests.Ask(SceneObject, Api.LoginBonusLogin, request: null, on_recieved, answer =>
            LoginBonusList = [.. answer.loginBonusList ?? []]
        );
}

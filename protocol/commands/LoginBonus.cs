using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"loginBonus/login"</summary>
public class ApiTavrinResponseLoginBonusLogin : ApiTavrinResponse
{
    // the login bonuses granted (LOGIN_BONUS_TYPE_DAILY 1,..._BEGINNER 2,..._COMEBACK 3,..._EVENT 4 of the LoginBonus
    // enumeration)
    public List<LoginBonus> loginBonusList = [];
}

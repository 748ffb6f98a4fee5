using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>How a team did in its latest battles.</summary>
public sealed partial class ProfileBattleHistoryDialog
{
    public sealed record Arg(TeamBattleHistory History, int PeriodNo, int RoundNo);
    public static void Instantiate(Arg arg) => MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_NOT_OPEN");
}

using System.Text.RegularExpressions;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>The player's account at a glance: level, stamina, flags, lessons left.</summary>
public sealed partial class UserInfo : UserDataBaseImpl<ApiTavrinRequest, ApiTavrinResponseUserInfo>
{
    public const int STAMINA_MAX = 99;
    public const int INTERVAL_SECOND_FOR_RECOVER_STAMINA_ONE = 300;
    public const int EXCEEDED_STAMINA_MAX = 999;

    private int? m_invited_room_no;

    protected override Command<ApiTavrinRequest, ApiTavrinResponseUserInfo> Command => Api.UserInfo;

    /// <summary>The login said that the terms must be shown.</summary>
    public bool TermsCheckFlag { get; set; }
    public bool IsDayChanged { get; set; }

    private Stamina? Stamina => HasBody ? Body.stamina : null;
    public int StaminaMax => Stamina is { staminaMax: not 0 } stamina ? stamina.staminaMax : STAMINA_MAX;
    public int StaminaRecoveryIntervalSecond =>
        Stamina is { intervalSecondForRecoverStaminaOne: not 0 } stamina
            ? stamina.intervalSecondForRecoverStaminaOne
            : INTERVAL_SECOND_FOR_RECOVER_STAMINA_ONE;
    public long StaminaFullyRecoveryTime => Stamina?.fullyRecoverTime ?? 0;

    /// <summary>Grows by one an interval, counted back from the moment when it is full; never below what the server last said.</summary>
    public int CurrentStamina
    {
        get
        {
            if (Stamina is not { } stamina)
                return 0;
            if (stamina.currentStamina >= StaminaMax)
                return stamina.currentStamina;
            long left = Math.Max(0, stamina.fullyRecoverTime - TimeUtility.GetNowUnixTime());
            long missing = (left + StaminaRecoveryIntervalSecond - 1) / StaminaRecoveryIntervalSecond;
            return (int)Math.Max(stamina.currentStamina, StaminaMax - missing);
        }
    }

    public void UpdateStamina(Stamina stamina) => Body.stamina = stamina;

    /// <summary>Whatever its time.</summary>
    public UserFlag? GetUserFlag(int flag_code) => HasBody ? Body.userFlags.Find(flag => flag.flagCode == flag_code) : null;

    /// <summary>Set, begun and not over.</summary>
    public bool HasUserFlag(int flag_code)
    {
        if (GetUserFlag(flag_code) is not { } flag)
            return false;
        long now = TimeUtility.GetNowUnixTime();
        return (flag.startAt < 1 || now >= flag.startAt) && (flag.expiredAt < 1 || now < flag.expiredAt);
    }

    /// <summary>Races of the season bring more miles.</summary>
    public bool HasPremiumPass => HasUserFlag(Protocol.Definitions.UserFlag.PREMIUM_PASS);

    /// <summary>Reads the room number from the link that started the application, or came since.</summary>
    public void InitializeRoomNo()
    {
        string query = AndroidPluginBridge.Bridge?.GetIntentQuery() ?? "";
        if (RoomNumber().Match(query) is { Success: true } match)
            m_invited_room_no = int.TryParse(match.Groups[1].Value, out int number) ? number : null;
    }

    public int? GetInvitedRoomNo() => m_invited_room_no;

    public void ResetInvitedRoomNo() => m_invited_room_no = null;

    protected override void OnDisabled()
    {
        base.OnDisabled();
        TermsCheckFlag = IsDayChanged = false;
    }

    [GeneratedRegex(@"[\?&]room_no=(\d*)")]
    private static partial Regex RoomNumber();
}

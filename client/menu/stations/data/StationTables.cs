using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Name, level, owner, course and events of a station.</summary>
public sealed class UgcStationDataHome : UGCStationDataBaseImpl<ApiTavrinRequestUgcStationHome, ApiTavrinResponseUgcStationHome>
{
    protected override Command<ApiTavrinRequestUgcStationHome, ApiTavrinResponseUgcStationHome> Command => Api.UgcStationHome;

    /// <summary>A station that was closed for want of care has its number negated; the server still knows it by the plain one.</summary>
    protected override ApiTavrinRequestUgcStationHome GetRequestCommand() => new() { stationId = Math.Abs(StationId) };
}

/// <summary>Who likes a station.</summary>
public sealed class UgcStationDataProfile : UGCStationDataBaseImpl<ApiTavrinRequestUgcStationProfile, ApiTavrinResponseUgcStationProfile>
{
    protected override Command<ApiTavrinRequestUgcStationProfile, ApiTavrinResponseUgcStationProfile> Command => Api.UgcStationProfile;

    protected override ApiTavrinRequestUgcStationProfile GetRequestCommand() => new() { stationId = StationId };
}

/// <summary>Who is at a station, and who was.</summary>
public sealed class UgcStationDataUserTrack
    : UGCStationDataBaseImpl<ApiTavrinRequestUgcStationUserTrack, ApiTavrinResponseUgcStationUserTrack>
{
    protected override Command<ApiTavrinRequestUgcStationUserTrack, ApiTavrinResponseUgcStationUserTrack> Command =>
        Api.UgcStationUserTrack;

    protected override ApiTavrinRequestUgcStationUserTrack GetRequestCommand() => new() { stationId = StationId };
}

/// <summary>The races of a station, and which one the menus have chosen.</summary>
public sealed class UgcStationDataRaceSlotList : UGCStationDataBaseImpl<ApiTavrinRequestUgcRaceSlotList, ApiTavrinResponseUgcRaceSlotList>
{
    protected override Command<ApiTavrinRequestUgcRaceSlotList, ApiTavrinResponseUgcRaceSlotList> Command => Api.UgcRaceSlotList;

    protected override ApiTavrinRequestUgcRaceSlotList GetRequestCommand() => new() { stationId = StationId };

    public int SelectedIndex { get; set; }

    public UgcRaceSlot? GetCurrentRaceSlot() => Body?.raceSlotList.ElementAtOrDefault(SelectedIndex);

    public override void Reset()
    {
        SelectedIndex = 0;
        base.Reset();
    }
}

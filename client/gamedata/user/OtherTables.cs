using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

public sealed class MachineList : UserDataBaseImpl<ApiTavrinRequest, ApiTavrinResponseMachineMachineList>
{
    protected override Command<ApiTavrinRequest, ApiTavrinResponseMachineMachineList> Command => Api.MachineMachineList;
}

public sealed class ShopLineUp : UserDataBaseImpl<ApiTavrinRequest, ApiTavrinResponseShopLineup>
{
    protected override Command<ApiTavrinRequest, ApiTavrinResponseShopLineup> Command => Api.ShopLineup;

    public List<ShopCategoryData> GetLineUp() => Body.shopLineup;

    /// <summary>When the line-up renews itself; none before it was received.</summary>
    public long? GetAutoUpdateTime() => HasBody ? Body.autoUpdateTime : null;

    public SimpleItem? GetUpdateConsumeItem() => Body.shopUpdateConsumeItem;

    public List<ShopUpdateConsumeItem> GetUpdateConsumeItemList() => Body.shopUpdateConsumeItemList;

    public List<ShopPopData> GetPopContontsIdList() => Body.shopPopContentsIdList;
}

/// <summary>The builds that the player has saved.</summary>
public sealed class BuildPresets : UserDataBaseImpl<ApiTavrinRequestPresetPresetList, ApiTavrinResponsePresetPresetList>
{
    protected override Command<ApiTavrinRequestPresetPresetList, ApiTavrinResponsePresetPresetList> Command => Api.PresetPresetList;

    /// <summary>Whether one of them waits for that part.</summary>
    public bool Need(long instance_id) =>
        Body.presetList.Exists(kind =>
            kind.presetList.Exists(build => build.presetDataList.Exists(part => part.instanceItemId == instance_id))
        );
}

/// <summary>The player's state in the station tournament.</summary>
public sealed class UgcTournamentInfo : UserDataBaseImpl<ApiTavrinRequest, ApiTavrinResponseUgcTournamentInfo>
{
    protected override Command<ApiTavrinRequest, ApiTavrinResponseUgcTournamentInfo> Command => Api.UgcTournamentInfo;
    public int EntryedAreaId => Body.tournament.Find(t => t.ugcAreaId != 0)?.ugcAreaId ?? 0;
    public int TournamentAreaGroupId => Body.tournament.FirstOrDefault()?.ugcTournamentAreaGroupId ?? 0;
    public long EntryClosedAt => Body.tournament.FirstOrDefault()?.entryClosedAt ?? 0;

    public bool CanEntry() => Body.tournament.Exists(t => t.ugcAreaId == 0 && t.entryClosedAt > TimeUtility.GetNowUnixTime());
}

/// <summary>The last received banners, shared by the home screen and the station list. What they recommend depends on what the player has
/// reached.</summary>
public sealed class BannerList : DataAsset, IPlayerData
{
    public List<Banner>? List { get; set; }

    public bool FlagRequested { get; set; }

    /// <summary>Else home asks for them: where one has ended, the next may have come.</summary>
    public bool IsUpToDate => FlagRequested && List?.Exists(HasEnded) != true;

    private static bool HasEnded(Banner banner) => banner.closedTime != 0 && banner.closedTime < TimeUtility.GetNowUnixTime();

    public void SetDirty() => FlagRequested = false;

    public void Reset() => (List, FlagRequested) = (null, false);
}

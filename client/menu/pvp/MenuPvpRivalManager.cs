using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The rivals of a battle and what the player may see of them.</summary>
public sealed partial class MenuPvpRivalManager
{
    public sealed class RivalDetailInfo
    {
        public string ProfileId = "";
        public Machine? machine;
        // Nobody sees the slots of a rival's parts; the server sends what they come to.
        public List<BasicParam>? basicParamList;
        public List<SpecialParamRank>? specialParamRankList;
        public List<BodySkillUpDownFlag>? bodySkillUpDownList;
    }

    private readonly Dictionary<string, RivalDetailInfo> m_details = [];

    public void AddRivalDetail(RivalDetailInfo detail) => m_details[detail.ProfileId] = detail;
    public bool IsUsedRivalDetailTicket(string profile_id) => m_details.ContainsKey(profile_id);
    public RivalDetailInfo? GetRivalDetail(string profile_id) => m_details.GetValueOrDefault(profile_id);
}

/*
 * Claims team-point rewards with a request that adds no fields; the response ties the rewards to
 * their season.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"teamPoint/receiveReward"</summary>
public class ApiTavrinRequestTeamPointReceiveReward : ApiTavrinRequest;

/// <summary>"teamPoint/receiveReward"</summary>
public class ApiTavrinResponseTeamPointReceiveReward : ApiTavrinResponse
{
    public int teamPointSeasonId; // team-point season
    /// <summary>
    /// Starts empty, not null, so a new response can be enumerated before it is filled.
    /// </summary>
    public List<TeamPointReward> teamPointRewardList = []; // rewards received
}

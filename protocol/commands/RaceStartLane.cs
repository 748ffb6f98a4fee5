using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/startLane/list"</summary>
public class ApiTavrinResponseRaceStartLaneList : ApiTavrinResponse
{
    public List<StartLaneSetting> startLane = []; // the start lane set per race category
}

/// <summary>"race/startLane/set"</summary>
public class ApiTavrinRequestRaceStartLaneSet : ApiTavrinRequest
{
    public int raceCategoryId; // RaceCategory value; the client sets it for team battles (8)
    public int startLane; // the start lane chosen
}

/// <summary>"race/startLane/set"</summary>
public class ApiTavrinResponseRaceStartLaneSet : ApiTavrinResponse;

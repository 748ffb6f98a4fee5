using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"ugc/tournament/entry"</summary>
public class ApiTavrinRequestUgcTournamentEntry : ApiTavrinRequest
{
    public int ugcAreaId; // the area entered for
}

/// <summary>"ugc/tournament/entry"</summary>
public class ApiTavrinResponseUgcTournamentEntry : ApiTavrinResponse
{
    public List<SimpleItem> addItemList = []; // items granted
}

/// <summary>"ugc/tournament/info"</summary>
public class ApiTavrinResponseUgcTournamentInfo : ApiTavrinResponse
{
    public List<UgcTournament> tournament = []; // the tournaments in force
}

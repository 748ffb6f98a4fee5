using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"ugc/challenge/list"</summary>
public class ApiTavrinResponseUgcChallengeChallengeList : ApiTavrinResponse
{
    public UgcChallenge? challenge; // the current station challenge (the device cache records it with its restResetCount)
    public List<UgcChallengeSymbol> challengeSymbolList = []; // the map symbols of the challenge
}

/// <summary>"ugc/challenge/reset"</summary>
public class ApiTavrinResponseUgcChallengeReset : ApiTavrinResponse;

using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"badge/badgeList". Sent by the static menu library MenuUtility; its answer is cached per command.</summary>
public class ApiTavrinRequestBadgeBadgeList : ApiTavrinRequest
{
    // Badge rule ids wanted; rule 4 RULE_PRESENT_NOT_RECEIVED_COUNT is added when the list is asked again
    public List<int> ruleIds = [];
}

/// <summary>"badge/badgeList"</summary>
public class ApiTavrinResponseBadgeBadgeList : ApiTavrinResponse
{
    // the badges per rule; a badge of rule 30 CLIENT_MASTER_CACHE_RESET makes MenuUtility send "present/checkPresent" and
    // ask once more
    public List<Badge> badgeList = [];
}

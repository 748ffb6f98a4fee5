namespace Tavrin.Server.Missions;

/// <summary>The reward of this mission was taken in this period. Id is the mission's.</summary>
public sealed class MissionDocument : Document
{
    public string Period { get; set; } = "";
}

/// <summary>
/// Counts what the player does, under the counter names of the economy ("race.win", "part.evolve"), for ever, and by day and
/// season where missions begin anew. They and titles only read these counts, so a new mission knows what was done before it existed.
/// </summary>
public sealed class Tally(Request request)
{
    private readonly MissionRules m_rules = request.Server.Missions;
    private bool m_knows_received;

    public long Day => request.Calendar.Day(request.Now);

    public long Count(string counter, string period) => request.Counters.Used("did:" + counter, period);

    public void Add(string counter, long amount = 1)
    {
        foreach (string period in Periods(counter))
            Change(counter, period, Count(counter, period) + amount);
    }

    /// <summary>For what counts by its best: a level, a rarity.</summary>
    public void Reach(string counter, long value)
    {
        foreach (string period in Periods(counter))
        {
            if (value > Count(counter, period))
                Change(counter, period, value);
        }
    }

    /// <summary>Counts each thing once.</summary>
    public void AddKind(string counter, long kind)
    {
        if (request.Counters.Used($"did:{counter}:{kind}", Counters.Ever) == 0)
        {
            request.Counters.Use($"did:{counter}:{kind}", Counters.Ever);
            Add(counter);
        }
    }

    /// <summary>Who hasn't yet knows neither the word nor what it takes.</summary>
    public bool HasCustomized => Count("customize.done", Counters.Ever) > 0;

    /// <summary>The steps for beginners run until the reward of the last one was taken.</summary>
    public CampaignRule? Step =>
        m_rules.Campaigns.Find(campaign =>
            campaign.IsForBeginners && m_rules.Of(campaign).Any(mission => !IsReceived(mission, Counters.Ever))
        );

    /// <summary>The game takes every step before the last one that it is told of for done.</summary>
    public bool IsStepShown(CampaignRule step) => step.ListType <= Step?.ListType;

    /// <summary>The first week after a long absence.</summary>
    public Window WeekBack => request.Calendar.WeekFrom("comeback", request.Player.CameBack);

    /// <summary>The missions of who came back, until their week is over or the last reward was taken.</summary>
    public CampaignRule? Comeback =>
        m_rules.Campaigns.Find(campaign =>
            campaign.IsForComeback
            && campaign.IsRunning(request)
            && m_rules.Of(campaign).Any(mission => !IsReceived(mission, campaign.Period(request)))
        );

    public int StatusOf(MissionRule mission)
    {
        CampaignRule campaign = m_rules.CampaignOf(mission);
        string period = campaign.Period(request);
        return IsReceived(mission, period) ? Definitions.Mission.MISSION_STATUS_RECEIVED
            : campaign.IsRunning(request)
            && m_rules.IsOpen(this, mission, period)
            && Count(mission.Counter, period) >= mission.Target
            && (!campaign.IsForBeginners || IsStepShown(campaign)) // later steps wait for their turn
                ? Definitions.Mission.MISSION_STATUS_ACHIEVEMENT
            : Definitions.Mission.MISSION_STATUS_NOT_ACHIEVED;
    }

    /// <summary>It is done, and its reward is still to be taken.</summary>
    public bool IsDue(MissionRule mission) => StatusOf(mission) == Definitions.Mission.MISSION_STATUS_ACHIEVEMENT;

    /// <summary>When something changed last among a campaign's missions; 0 for never.</summary>
    public long ChangedAt(CampaignRule campaign) => request.Counters.Used(Changed(campaign), Counters.Ever);

    public void NoteChange(CampaignRule campaign) => request.Store.SetCount(request.UserId, Changed(campaign), Counters.Ever, request.Now);

    private static string Changed(CampaignRule campaign) => $"missionChange:{campaign.Id}";

    /// <summary>The document only knows the last period; the date may have gone back since.</summary>
    public bool IsReceived(MissionRule mission, string period)
    {
        if (!m_knows_received)
        {
            // Read together, for one question is followed by a hundred others.
            request.Store.All<MissionDocument>(request.UserId);
            m_knows_received = true;
        }
        return request.Store.Find<MissionDocument>(request.UserId, mission.Id) is { } received
            && (received.Period == period || request.Counters.Used(Received(mission), period) > 0);
    }

    public void Receive(MissionRule mission, string period)
    {
        request.Store.Save(
            new MissionDocument
            {
                Owner = request.UserId,
                Id = mission.Id,
                Period = period,
            }
        );
        if (period != Counters.Ever)
            request.Counters.Use(Received(mission), period);
        if (request.Store.Find<NoticeDocument>(request.UserId, mission.Id) is { } notice)
            request.Store.Delete(notice); // nobody is told to take what he has
    }

    /// <summary>What was achieved in a season that is over, and never taken, waits among the gifts.</summary>
    public void SendLeft(MissionRule mission, string season)
    {
        if (Count(mission.Counter, season) < mission.Target || IsReceived(mission, season))
            return;
        Receive(mission, season);
        request.Presents.Send("TEXT_ID_PRESENT_SEASON_MISSION", mission.Reward);
    }

    private static string Received(MissionRule mission) => $"received:{mission.Id}";

    /// <summary>A day or a week is only counted where a mission asks for it: these rows stay for good.</summary>
    private IEnumerable<string> Periods(string counter) =>
        m_rules
            .Counting[counter]
            .Where(mission => m_rules.IsOf(Day, mission))
            .Select(m_rules.CampaignOf)
            .Where(campaign => campaign.IsRunning(request))
            .Select(campaign => campaign.PeriodAt(request, request.Happenings.At))
            .Append(Counters.Ever)
            .Distinct()
            .ToList();

    private void Change(string counter, string period, long count)
    {
        long before = Count(counter, period);
        request.Store.SetCount(request.UserId, "did:" + counter, period, count);
        foreach (MissionRule mission in m_rules.Counting[counter])
        {
            CampaignRule campaign = m_rules.CampaignOf(mission);
            if (campaign.IsOfSeason && period != campaign.Period(request) && period == campaign.PeriodAt(request, request.Happenings.At))
                SendLeft(mission, period); // a race of an earlier season was seen only now
            if (campaign.Period(request) != period || IsReceived(mission, period) || !m_rules.IsOpen(this, mission, period))
                continue;
            NoteChange(campaign);
            if (before < mission.Target && count >= mission.Target)
            {
                request.Store.Save(
                    new NoticeDocument
                    {
                        Owner = request.UserId,
                        Id = mission.Id,
                        CampaignId = campaign.Id,
                        MissionId = mission.Id,
                    }
                );
            }
        }
        if (period == Counters.Ever)
        {
            foreach ((int itemId, int _) in m_rules.Titles[counter].Where(title => before < title.Count && count >= title.Count))
                GiveTitle(itemId);
        }
    }

    /// <summary>Titles that are newer than what the player has done for them.</summary>
    public void GiveNewTitles()
    {
        foreach (IGrouping<string, (int ItemId, int Count)> titles in m_rules.Titles)
        {
            long count = Count(titles.Key, Counters.Ever);
            foreach ((int itemId, int _) in titles.Where(title => count >= title.Count && request.Ledger.Held(title.ItemId) == 0))
                GiveTitle(itemId);
        }
    }

    private void GiveTitle(int itemId)
    {
        request.Ledger.Give(itemId, 1);
        request.Store.Save(
            new NoticeDocument
            {
                Owner = request.UserId,
                Id = itemId,
                ItemId = itemId,
            }
        );
    }
}

namespace Tavrin.Server.Races;

/// <summary>What the laboratory has to say about a race that wasn't won.</summary>
public static class RaceAdvice
{
    private const string TitleOf = "TEXT_ID_RACE_ADVICE_",
        ChangeOnePart = TitleOf + "WIN_2";

    /// <summary>How many pages each talk has.</summary>
    private static readonly Dictionary<string, int> s_pages = new()
    {
        ["101"] = 3,
        ["102"] = 2,
        ["103"] = 2,
        ["104"] = 2,
        ["105"] = 2,
        ["107"] = 2,
        ["WIN"] = 3,
        ["START"] = 2,
        ["COURSE_1"] = 1,
        ["COURSE_2"] = 1,
        ["COURSE_3"] = 1,
        ["COURSE_4"] = 1,
        ["COURSE_5"] = 1,
        ["NEW"] = 0,
    };

    /// <summary>Pages of the guide that say more, by the kind of advice.</summary>
    private static readonly Dictionary<int, string> s_guide = new()
    {
        [Definitions.RaceResultAdvice.TYPE_USER_LEVEL] = "HelpBeginner",
        [Definitions.RaceResultAdvice.TYPE_ADVICE_TRIGGER] = "HowToRace1",
        [Definitions.RaceResultAdvice.TYPE_COURSE_ATTRIBUTE] = "HowToSetting1",
        [Definitions.RaceResultAdvice.TYPE_TO_WIN_RACE] = "HowToSetting1",
    };

    /// <summary>Up to this level a racer is new.</summary>
    private const int NewUpTo = 5;

    /// <summary>
    /// The start, if that was all; the part that would help most, the own mistake, the rivals, what new racers ask, then the course: the
    /// client expects course advice last. The part is searched for when the command is done.
    /// </summary>
    public static List<RaceResultAdviceHintsTipsUrl> For(Request request, EntryDocument entry)
    {
        if (entry.HasWon || (entry.HasFinished && entry.Rows.Count == 1))
            return [];
        List<RaceResultAdviceHintsTipsUrl> advice = For(entry.OwnRow, entry.CourseId);
        RaceResultAdviceHintsTipsUrl mistake = advice[0];
        if (request.Player.Level <= NewUpTo)
        {
            RaceResultAdviceHintsTipsUrl tips = Page(Definitions.RaceResultAdvice.TYPE_USER_LEVEL, 0, "NEW");
            tips.imageType = Definitions.RaceResultAdvice.IMAGE_TYPE_BEGINNER;
            advice.Insert(1, tips);
        }
        if (WasLostAtTheStart(entry))
        {
            RaceResultAdviceHintsTipsUrl start = Page(Definitions.RaceResultAdvice.TYPE_TO_WIN_RACE, 0, "START");
            start.startMsec = entry.Reaction;
            advice.Insert(0, start);
        }
        if (PartsAdvice.After(request, entry) is { } search)
            request.Search = () =>
            {
                (List<RacePartsAdvice> parts, bool isBest) = search();
                if (isBest)
                    mistake.textIdList = [.. WithoutNewParts(mistake.textIdList, entry.OwnRow.raceResultAdviceTriggerId)];
                else if (parts is [{ machinePartsSettingList.Count: > 1 }])
                    mistake.textIdList.Remove(ChangeOnePart);
                parts.ForEach(part => part.needsEntry = entry.Category == Definitions.RaceCategory.OFFICIAL);
                advice.InsertRange(advice.IndexOf(mistake), parts.Select(Page));
            };
        return advice;
    }

    /// <summary>The own mistake, or the rivals, then the course.</summary>
    public static List<RaceResultAdviceHintsTipsUrl> For(RaceResultMachine lost, int courseId)
    {
        int reason = lost.raceResultAdviceTriggerId;
        List<RaceResultAdviceHintsTipsUrl> advice =
        [
            reason != 0
                ? Page(Definitions.RaceResultAdvice.TYPE_ADVICE_TRIGGER, reason, reason.ToString())
                : Page(Definitions.RaceResultAdvice.TYPE_TO_WIN_RACE, 0, "WIN"),
        ];
        if (RaceCatalogue.Default.Courses.TryGetValue(courseId, out CatalogueCourse? course))
            advice.AddRange(
                course.Attributes.Select(attribute =>
                    Page(Definitions.RaceResultAdvice.TYPE_COURSE_ATTRIBUTE, reason, $"COURSE_{attribute}")
                )
            );
        return advice;
    }

    /// <summary>Whoever has the best parts for a race already is no wiser when he hears of others.</summary>
    private static IEnumerable<string> WithoutNewParts(List<string> talk, int reason) =>
        reason switch
        {
            0 => [$"{TitleOf}BEST_1", $"{TitleOf}BEST_2", $"{TitleOf}BEST_3"],
            RetireReason.Lapped => [talk[0], $"{TitleOf}BEST_2", $"{TitleOf}BEST_3"],
            _ => [talk[0], $"{TitleOf}LUCK"],
        };

    /// <summary>Who had left with the signal would have won.</summary>
    private static bool WasLostAtTheStart(EntryDocument entry) =>
        entry.HasFinished && RaceOrder.Rank(entry.Rows, entry.OwnLane, 0)[0].startLane == entry.OwnLane;

    public static RaceResultAdviceHintsTipsUrl Page(RacePartsAdvice part) =>
        new()
        {
            type = Definitions.RaceResultAdvice.TYPE_TO_WIN_RACE,
            imageId = $"CM_RaceAdvice{Definitions.RaceResultAdvice.TYPE_TO_WIN_RACE}",
            imageType = Definitions.RaceResultAdvice.IMAGE_TYPE_NORMAL,
            titleTextId = TitleOf + (part.machinePartsSettingList.Count > 1 ? "BUILD" : "PART") + (part.gainMsec > 0 ? "" : "_HOLD"),
            partsAdvice = part,
        };

    /// <summary>Advice before a race, by the course's attribute. It comes by itself, so it ends with the talk.</summary>
    public static RaceResultAdviceHintsTipsUrl? ForCourse(int attribute)
    {
        if (!s_pages.ContainsKey($"COURSE_{attribute}"))
            return null;
        RaceResultAdviceHintsTipsUrl advice = Page(Definitions.RaceResultAdvice.TYPE_COURSE_ATTRIBUTE, 0, $"COURSE_{attribute}");
        advice.url = "";
        return advice;
    }

    private static RaceResultAdviceHintsTipsUrl Page(int type, int reason, string name) =>
        new()
        {
            url = s_guide[reason == RetireReason.Lapped ? Definitions.RaceResultAdvice.TYPE_TO_WIN_RACE : type],
            type = type,
            raceResultTriggerId = reason,
            imageId = $"CM_RaceAdvice{type}",
            imageType = Definitions.RaceResultAdvice.IMAGE_TYPE_NORMAL,
            titleTextId = TitleOf + name,
            textIdList = [.. Enumerable.Range(1, s_pages[name]).Select(page => $"{TitleOf}{name}_{page}")],
        };
}

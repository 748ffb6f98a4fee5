/*
 * Builds the dialog that explains a race, as tabs of rules, times and course, and the dialog of
 * parts trends. InstatiateRaceInfoDialog picks a list of pages by the kind of race, makes a dialog
 * with one tab for each page and listens for tab changes. ShowPage empties the dialog and fills it
 * again from the race and its details, for the first page at once and later for each tab that is
 * picked. Nothing is requested here: the caller must already hold the race and its details, and
 * gets null when either is missing.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The window that tells a race's rules, times and course.
public sealed partial class MenuRaceSelectManager
{
    /// <summary>
    /// The values name pages and are not tab positions. On a season cup, tab 1 is TimeInfo, whose
    /// value is 2, so a tab index has to go through the page list and must not be cast to this
    /// type.
    /// </summary>
    public enum InfoType
    {
        Invlaid = -1,
        RaceInfo,
        ScheduleInfo,
        TimeInfo,
        CourseInfo,
        Num,
    }

    /// <summary>
    /// The order in each list is the order of the tabs, and the first page is the one shown on
    /// opening. The names are text keys handed to the dialog.
    /// </summary>
    private static readonly List<(InfoType Page, string Name)> s_cup_pages =
        [(InfoType.RaceInfo, "TEXT_ID_RACE_INFO"), (InfoType.TimeInfo, "TEXT_ID_TIME_INFO"), (InfoType.CourseInfo, "TEXT_ID_COURSE_INFO")],
        s_course_pages = [(InfoType.CourseInfo, "TEXT_ID_COURSE_INFO")],
        s_rule_pages = [(InfoType.RaceInfo, "TEXT_ID_RACE_INFO")];

    /// <summary>
    /// Returns null for a kind of race without a page list, for a missing race or details, and when
    /// the dialog can't be made, so callers must check the result.
    /// </summary>
    public static MenuRaceSelectSideSelectDialog? InstatiateRaceInfoDialog(
        RaceType select_race_type,
        RaceInfo? race_info,
        ApiTavrinResponseRaceDetailInfo? detail_info,
        ApiTavrinResponseSeasonInfo? season_info,
        string text_info = ""
    )
    {
        // A kind of race that isn't named here gets no pages and therefore no dialog. A new kind
        // has to be added to one of these arms.
        List<(InfoType Page, string Name)>? pages = select_race_type switch
        {
            RaceType.SeasonCup or RaceType.SeasonEvent => s_cup_pages,
            RaceType.FriendMatch => s_course_pages,
            RaceType.World or RaceType.WorldContinuousLimited or RaceType.Pvp => s_rule_pages,
            _ => null,
        };
        if (race_info is null || detail_info is null || pages is null)
            return null;
        // The comparison is by reference, which works because the switch hands out the static list
        // itself; a copy would never match. The season's period is only a fallback, and a text
        // given by the caller wins.
        if (pages == s_cup_pages && season_info is not null && text_info.Length == 0)
            text_info = MenuRaceSelectSeasonCupTop.PeriodOf(season_info.seasonDisplayNumber, season_info.firstAt, season_info.lastAt);
        var arg = new MenuRaceSelectSideSelectDialog.Arg(0, [.. pages.Select(static page => page.Name)], race_info.name, text_info);
        if (MenuRaceSelectSideSelectDialog.Instantiate(arg) is not { } dialog)
            return null;
        // The listener needs the finished dialog, so it is added after Instantiate. The index is
        // clamped to the page list: with three pages, 5 gives the last page and -1 the first.
        arg.OnChanged.AddListener(index => ShowPage(dialog, pages[Math.Clamp(index, 0, pages.Count - 1)].Page, detail_info, race_info));
        // The first page is drawn directly, without waiting for a change of tab.
        ShowPage(dialog, pages[0].Page, detail_info, race_info);
        return dialog;
    }

    /// <summary>What the fastest build with.</summary>
    public static MenuRaceSelectPartsTrendRankingDialog? InstatiatePartsTrendDialog(
        List<SeasonPartsTrendPositionRanking> position_ranking_list,
        List<SeasonPartsTrendBodySkillRanking> body_skill_ranking_list
    ) =>
        MenuRaceSelectPartsTrendRankingDialog.Instantiate(
            new MenuRaceSelectPartsTrendRankingDialog.Arg(position_ranking_list, body_skill_ranking_list)
        );

    /// <summary>
    /// Draws one page from data already at hand. Missing lists or entries lead to empty plates or
    /// texts and don't stop the page.
    /// </summary>
    private static void ShowPage(
        MenuRaceSelectSideSelectDialog dialog,
        InfoType page,
        ApiTavrinResponseRaceDetailInfo detail,
        RaceInfo race
    )
    {
        // All pages share one dialog, so the parts of the page before must go first, or the new
        // ones would be added to them.
        dialog.RemoveAllParts();
        switch (page)
        {
            case InfoType.RaceInfo:
                // Each plate carries one sort of rule: here the effect regulation is filled and
                // the parts regulation stays null, and in the call below it is the other way
                // round.
                ShowRules(
                    "TEXT_ID_EFFECT_REGULATION",
                    detail.effectRegulationList?.Select(static rule => new MenuRaceSelectRegulationLayout.Arg(
                        PartsRegulation: null,
                        rule,
                        Parent: null
                    ))
                );
                ShowRules(
                    "TEXT_ID_PARTS_REGULATION",
                    detail.partsRegulationList?.Select(static rule => new MenuRaceSelectRegulationLayout.Arg(
                        rule,
                        EffectRegulation: null,
                        Parent: null
                    ))
                );
                break;
            case InfoType.ScheduleInfo:
                dialog.AddPartsObj(MenuRaceSelectEntryTitleLayout.Instantiate(new MenuRaceSelectEntryTitleLayout.Arg(null))?.GameObject);
                // A missing schedule leaves the heading alone on the page.
                foreach (TextBox row in detail.scheduleList ?? [])
                    dialog.AddPartsObj(
                        MenuRaceSelectEntryLayout.Instantiate(new MenuRaceSelectEntryLayout.Arg(row.title, row.value, null))?.GameObject
                    );
                break;
            case InfoType.TimeInfo:
                // The records are told apart by their position in the list: 0 is the player's, 1
                // the course's. A missing list or a short one gives null, and the plate is still
                // made with that.
                ShowRecord(
                    MenuRaceSelectRecordLayout.RecordType.Player,
                    detail.playerCourseRecordList?.ElementAtOrDefault(0),
                    race.myCourseRecordRank
                );
                // A rank goes only with the player's record, so the course's gets 0.
                ShowRecord(MenuRaceSelectRecordLayout.RecordType.Course, detail.playerCourseRecordList?.ElementAtOrDefault(1), 0);
                dialog.AddPartsObj(
                    MenuRaceSelectClassLayout
                        .Instantiate(new MenuRaceSelectClassLayout.Arg(detail.averageCourseRecordList ?? [], Parent: null))
                        ?.GameObject
                );
                break;
            case InfoType.CourseInfo:
                // These texts are also taken by position, from entries 1 and 2 of the list. An
                // entry that isn't there becomes an empty text.
                dialog.AddPartsObj(
                    MenuRaceSelectCourseInfoLayout
                        .Instantiate(
                            new MenuRaceSelectCourseInfoLayout.Arg(
                                detail.courseOtherInfo?.ElementAtOrDefault(1)?.value ?? "",
                                detail.courseOtherInfo?.ElementAtOrDefault(2)?.value ?? "",
                                race.course?.comment ?? "",
                                regulation_info: "",
                                parent: null
                            )
                        )
                        ?.GameObject
                );
                break;
        }

        // A null list and an empty one end alike: DefaultIfEmpty supplies one plate argument with
        // neither regulation, so a heading is followed by one blank plate. Two rules give two
        // plates and no blank one.
        void ShowRules(string title, IEnumerable<MenuRaceSelectRegulationLayout.Arg>? rules)
        {
            dialog.AddPartsObj(TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleS, title))?.GameObject);
            foreach (
                MenuRaceSelectRegulationLayout.Arg rule in (rules ?? []).DefaultIfEmpty(
                    new MenuRaceSelectRegulationLayout.Arg(PartsRegulation: null, EffectRegulation: null, Parent: null)
                )
            )
                dialog.AddPartsObj(MenuRaceSelectRegulationLayout.Instantiate(rule)?.GameObject);
        }

        void ShowRecord(MenuRaceSelectRecordLayout.RecordType type, CourseTimeRecord? record, int rank) =>
            dialog.AddPartsObj(
                MenuRaceSelectRecordLayout.Instantiate(new MenuRaceSelectRecordLayout.Arg(type, record, rank, Parent: null))?.GameObject
            );
    }
}

/*
 * Builds the side dialog that describes a race, or the event held on it, from what Arg holds.
 * Instantiate first opens an empty dialog and then adds its parts one after another: plan, periods
 * and rewards for an event, then the rules, then the descriptions. The order of these calls is the
 * order of the parts. Small local functions make the titles, rows and texts and hang them on the
 * same dialog.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Everything about a race at a station, or about the event held on it, before it is entered or made.</summary>
public sealed class UgcRaceInfoDialog
{
    /// <summary>
    /// Kind and callbacks are fixed when it is made; the rest is filled in as far as it is known.
    /// Missing rule lists count as empty, and missing texts are left out.
    /// </summary>
    public sealed class Arg(Arg.DialogType type, Action? on_main, Action? on_sub)
    {
        public enum DialogType
        {
            EventRace,
            OwnerRace,
        }

        public DialogType Type { get; } = type;
        public Action? OnMain { get; } = on_main;
        public Action? OnSub { get; } = on_sub;
        public UgcTimeAttack? TimeAttackInfo { get; set; }
        public List<RangeRewardItem>? RankingRewards { get; set; }
        public List<SimpleItem>? HoldRewardList { get; set; }
        public UgcRaceInfo? RaceInfo { get; set; }
        public int PrefectureCode { get; set; }
        public List<RaceRegulationDetail>? PartsRegulationList { get; set; }
        public List<RaceRegulationEffect>? EffectRegulationList { get; set; }
    }

    public static UgcRaceInfoDialog? Instantiate(Arg arg)
    {
        // From here on, timed alone decides between event and plain race. An EventRace without
        // TimeAttackInfo is shown as a plain race, and TimeAttackInfo given with OwnerRace is
        // ignored.
        UgcTimeAttack? timed = arg.Type == Arg.DialogType.EventRace ? arg.TimeAttackInfo : null;
        string kind = TextTable.GetText(timed is null ? "TEXT_ID_UGC_RACE_INFO_TYPE_OWNER" : "TEXT_ID_UGC_RACE_INFO_TYPE_EVENT");
        // The event's name goes before the race's, and with neither the title is empty. The
        // pattern also makes dialog non-null for all that follows, the local functions included.
        if (
            MenuRaceSelectSideSelectDialog.Instantiate(
                new MenuRaceSelectSideSelectDialog.Arg(
                    select_index: 0,
                    [kind],
                    timed?.name ?? arg.RaceInfo?.name ?? "",
                    season_info: "",
                    parent: null,
                    arg.OnMain,
                    arg.OnSub
                )
            )
            is not { } dialog
        )
            return null;

        if (timed is not null)
        {
            Title("TEXT_ID_UGC_EVENT_INFO_PLAN_DETAIL");
            Row(new("TEXT_ID_UGC_EVENT_INFO_PLAN", UgcUtility.NameOfPlan(timed.timeAttackPlanId), on_detail: null));
            // The results begin one second after the consent period closes: with consentClosedAt
            // 1000, the second period starts at 1001. UgcRaceInfoScene shows the same period and
            // must agree with it.
            Row(
                new(
                    "TEXT_ID_UGC_EVENT_INFO_RACE_PERIOD",
                    MenuUtility.GetTextPeriod(timed.startAt, timed.finishAt),
                    on_detail: null,
                    "TEXT_ID_UGC_EVENT_INFO_RESULT_PERIOD",
                    MenuUtility.GetTextPeriod(timed.consentClosedAt + 1, timed.resultConfirmationClosedAt)
                )
            );
            Title("TEXT_ID_UGC_RACE_INFO_REWARD");
            // The reward lists are read from arg when the row is pressed, not when it is made.
            Row(
                new("TEXT_ID_UGC_EVENT_INFO_RANKING_REWARD", text1: "", () =>
                    UgcWorldRoads.ShowRewards(
                        timed.name,
                        MenuUtility.GetTextPeriod(timed.startAt, timed.finishAt),
                        arg.RankingRewards,
                        arg.HoldRewardList
                    )
                )
            );
        }
        // Both kinds of rule share one layout, which gets either a parts rule or an effect rule
        // and null for the other. Parts come first.
        List<MenuRaceSelectRegulationLayout.Arg> rules =
        [
            .. (arg.PartsRegulationList ?? []).Select(static rule => new MenuRaceSelectRegulationLayout.Arg(
                rule,
                EffectRegulation: null,
                Parent: null
            )),
            .. (arg.EffectRegulationList ?? []).Select(static rule => new MenuRaceSelectRegulationLayout.Arg(
                PartsRegulation: null,
                rule,
                Parent: null
            )),
        ];
        // Overview puts up its own title, so Title is called only when rule rows follow. That way
        // the heading stands there once in both cases.
        if (rules.Count > 0)
            Title("TEXT_ID_UGC_RACE_INFO_REGULATION");
        else
            Overview("TEXT_ID_UGC_RACE_INFO_REGULATION", TextTable.GetText("TEXT_ID_RACE_REGULATION_NO_LIMIT"));
        foreach (MenuRaceSelectRegulationLayout.Arg rule in rules)
            dialog.AddPartsObj(MenuRaceSelectRegulationLayout.Instantiate(rule)?.GameObject);
        // An empty description drops its title too. The event's text comes before the race's, and
        // a race with an event can show both.
        if (timed?.description is { Length: > 0 } event_text)
            Overview("TEXT_ID_UGC_EVENT_INFO_OVERVIEW", event_text);
        if (arg.RaceInfo?.description is { Length: > 0 } race_text)
            Overview("TEXT_ID_UGC_RACE_INFO_OVERVIEW", race_text);
        // The object holds no state. It only tells the caller that the dialog was opened, where
        // null means that it was not.
        return new UgcRaceInfoDialog();

        void Title(string text) =>
            dialog.AddPartsObj(TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleS, text))?.GameObject);
        void Row(UgcRaceSelectEventInfoLayout.Arg row) => dialog.AddPartsObj(UgcRaceSelectEventInfoLayout.Instantiate(row)?.GameObject);

        // The title must be added first to stand above its text.
        void Overview(string title, string text)
        {
            Title(title);
            dialog.AddPartsObj(MenuRaceSelectCourseInfoLayout.Instantiate(new MenuRaceSelectCourseInfoLayout.Arg(text, null))?.GameObject);
        }
    }
}

/*
 * Fills the drop-downs for a cup, a race or an event and reads the choices back. The Setup methods
 * put the stored choice into each drop-down through OfferRules, OfferStarts and Offer; the Keep
 * methods turn the selected positions back into ids, a start time and a fee. Both directions rely
 * on m_regulations, m_start_at_day_list and m_start_times having the same order as the options
 * shown, so Setup has to run before Keep. Start times take two drop-downs, where the chosen day
 * decides which times are offered.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUserCupManager;
using static Tavrin.Client.Menu.UgcCreateRace;

namespace Tavrin.Client.Menu;

// The drop-downs. Each lies in a group with its caption, which is hidden until it has been filled.
public sealed partial class MenuUserCupCreateDetailSetting
{
    private const int FIRST_ROLLER = 150,
        LAST_ROLLER = 157;

    /// <summary>By type of rule.</summary>
    [SceneData]
    private Dropdown[] m_dropdown_regulation = [];

    [SceneData]
    private Dropdown m_dropdown_start_day = null!,
        m_dropdown_start_time = null!,
        m_dropdown_entry_fee = null!;

    /// <summary>
    /// Shares its index with m_dropdown_regulation. An entry stays null where no rules were
    /// offered, and IdOf then gives 0.
    /// </summary>
    private readonly RegulationList?[] m_regulations = new RegulationList?[(int)RegulationType.Num];
    /// <summary>
    /// One inner list for each day. None may be empty, since the first start of a day supplies its
    /// date.
    /// </summary>
    private List<List<uint>> m_start_at_day_list = [];

    /// <summary>Those of the day that is chosen.</summary>
    private List<uint> m_start_times = [];

    /// <summary>
    /// Gives 0 when the day has no times or the position lies outside the list.
    /// </summary>
    private uint SelectedStart => m_start_times.ElementAtOrDefault(m_dropdown_start_time.Value);

    private int ChoiceOf(RegulationType type) => m_dropdown_regulation[(int)type].Value;

    private void SetupCupChoices(UserCupPlan plan)
    {
        OfferRules(RegulationType.Body, m_manager.RegulationBodyList, Cup.Chosen.Body);
        OfferRules(RegulationType.Moter, m_manager.RegulationMotorList, Cup.Chosen.Motor);
        OfferStarts(m_manager.PlanStartAtList, Cup.Chosen.StartAt);
        Offer(
            m_dropdown_entry_fee,
            plan.entryFeeList.Select(static fee => GetFeeText(fee.quantity)),
            plan.entryFeeList.FindIndex(fee => fee.quantity == Cup.Chosen.Fee)
        );
    }

    /// <summary>
    /// Call only after SetupCupChoices: before it the lists are empty, and the stored start and
    /// rules would be overwritten with 0. The fee is found by position, so the plan must be the one
    /// whose fees were offered.
    /// </summary>
    private void KeepCupChoices() =>
        Cup.Chosen = (
            SelectedStart,
            IdOf(RegulationType.Body),
            IdOf(RegulationType.Moter),
            m_manager.GetUserCupPlan(Cup.PlanNo)?.entryFeeList.ElementAtOrDefault(m_dropdown_entry_fee.Value)?.quantity ?? 0
        );

    private int IdOf(RegulationType type) => m_regulations[(int)type]?.GetDetail(ChoiceOf(type))?.raceRegulationGroupId ?? 0;

    private void SetupRaceChoices(CreateRaceInfo race)
    {
        if (race.RegulationList is not { } rules)
            return;
        Add(RegulationType.Body, rules.regulationBodyList, race.RegulationGroupIdBody);
        Add(RegulationType.Moter, rules.regulationMotorList, race.RegulationGroupIdMotor);
        Add(RegulationType.Chassis, rules.regulationChassisList, race.RegulationGroupIdChassis);
        Add(RegulationType.Roller, rules.regulationRollerList, race.RegulationGroupIdRoller);
        Add(RegulationType.BodySkill, rules.regulationBodySkillList, race.RegulationGroupIdBodySkill);
        Add(RegulationType.AwakeningSkill, rules.regulationAwakeningSkillList, race.RegulationGroupIdAwakeningSkill);

        void Add(RegulationType type, List<RaceRegulationGroup> groups, int chosen_id)
        {
            // A type without groups keeps its drop-down hidden, and KeepRaceChoices later stores 0
            // for it.
            if (groups.Count > 0)
                OfferRules(type, CreatetRegulationList(groups, type), chosen_id);
        }
    }

    private void KeepRaceChoices(CreateRaceInfo race)
    {
        (race.RegulationGroupIdBody, race.RegulationGroupIdMotor) = (IdOf(RegulationType.Body), IdOf(RegulationType.Moter));
        (race.RegulationGroupIdChassis, race.RegulationGroupIdRoller) = (IdOf(RegulationType.Chassis), IdOf(RegulationType.Roller));
        (race.RegulationGroupIdBodySkill, race.RegulationGroupIdAwakeningSkill) = (
            IdOf(RegulationType.BodySkill),
            IdOf(RegulationType.AwakeningSkill)
        );
    }

    /// <summary>An event keeps the rules of its race: they are only shown.</summary>
    private void SetupEventChoices(CreateEventInfo made)
    {
        OfferEventStarts(made, made.StartAt);
        // Only the first position of a rule decides its drop-down. Positions 150 to 157, both
        // included, share the one for rollers; a position that matches no case gives null, and Fix
        // skips the rule.
        foreach (RaceRegulationDetail rule in made.RegulationDetails ?? [])
            Fix(
                rule.name,
                rule.partsPositionId.FirstOrDefault() switch
                {
                    PositionId.BODY => RegulationType.Body,
                    PositionId.MOTOR => RegulationType.Moter,
                    PositionId.CHASSIS => RegulationType.Chassis,
                    >= FIRST_ROLLER and <= LAST_ROLLER => RegulationType.Roller,
                    _ => null,
                }
            );
        foreach (RaceRegulationEffect rule in made.RegulationEffects ?? [])
            Fix(
                rule.name,
                rule.effectType switch
                {
                    RaceRegulation.EFFECT_TYPE_BODY_SKILL => RegulationType.BodySkill,
                    RaceRegulation.EFFECT_TYPE_AWAKENING_SKILL => RegulationType.AwakeningSkill,
                    _ => null,
                }
            );

        void Fix(string name, RegulationType? type)
        {
            if (type is null || name.Length == 0)
                return;
            // Fix shows the name but does not fill m_regulations, so IdOf cannot give the id of a
            // rule shown this way.
            m_dropdown_regulation[(int)type].IsInteractable = false;
            Offer(m_dropdown_regulation[(int)type], [name], 0);
        }
    }

    private void OfferRules(RegulationType type, RegulationList? rules, int chosen_id)
    {
        // Stored even when null, so that IdOf does not answer from an earlier list. An id that is
        // no longer offered gives -1, which selects the first rule.
        m_regulations[(int)type] = rules;
        if (rules is not null)
            Offer(m_dropdown_regulation[(int)type], rules.GetNameList(), rules.GetGroupIdList().ToList().IndexOf(chosen_id));
    }

    /// <summary>
    /// The starts of an event are worked out from the present time and the plan's type, with type 0
    /// when there is no plan, instead of coming from the manager's list.
    /// </summary>
    private void OfferEventStarts(CreateEventInfo made, uint wanted) =>
        OfferStarts(StartTimes.OfEvent(TimeUtility.GetNowUnixTime(), made.Plan?.planType ?? 0), wanted);

    /// <param name="wanted">Stays chosen when it is still on offer.</param>
    private void OfferStarts(IEnumerable<uint> starts, uint wanted)
    {
        m_start_at_day_list = StartTimes.ByDay(starts);
        IEnumerable<DateTime> days = m_start_at_day_list.Select(static day => TimeUtility.ConvertLocalFromUnixTime(day[0]));
        Offer(
            m_dropdown_start_day,
            days.Select(static day => TextTable.GetText("TEXT_ID_OPEN_TIME_LIST_1", day.Year, day.Month, day.Day)),
            m_start_at_day_list.FindIndex(day => day.Contains(wanted)),
            () => OfferTimes(SelectedStart)
        );
        // Needed for the first filling: Offer adds its listener only after setting the value, so
        // the callback above does not run by itself.
        OfferTimes(wanted);
    }

    /// <summary>On another day the time of day stays, where that day has it.</summary>
    private void OfferTimes(uint before)
    {
        m_start_times = m_start_at_day_list.ElementAtOrDefault(m_dropdown_start_day.Value) ?? [];
        List<string> times = m_start_times.ConvertAll(static start => GetTimeOfDayText(start));
        // Times are matched by their text, because the same hour on another day is a different
        // Unix time. If 18:00 was chosen and the new day lacks it, the search gives -1 and the
        // first time is selected. 0 means no earlier choice and is kept out of the search, as it
        // would also convert to a time of day and could match by chance.
        Offer(m_dropdown_start_time, times, before == 0 ? 0 : times.LastIndexOf(GetTimeOfDayText(before)));
    }

    /// <param name="chosen">Below 0 = the first.</param>
    private void Offer(Dropdown dropdown, IEnumerable<string> options, int chosen, Action? on_changed = null)
    {
        dropdown.Transform.Parent!.GameObject.SetActive(true);
        // Old listeners go before the options and value are set, so that filling plays no sound
        // and starts no refill. It also keeps them from piling up, as the times are offered again
        // on each change of day.
        dropdown.Changed.RemoveAllListeners();
        dropdown.Options = [.. options];
        dropdown.Value = chosen;
        dropdown.RefreshLook();
        dropdown.Changed.AddListener(_ =>
        {
            SoundUtility.PlayMenuSE_NORMALDECIDE();
            on_changed?.Invoke();
        });
    }
}

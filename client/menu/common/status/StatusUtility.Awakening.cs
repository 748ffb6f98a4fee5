/*
 * Builds the text that describes an awakening skill at a given level, and lists the track pieces
 * that set it off. GetAwakeningSkillStatusInfo walks the skill's pairs of trigger group and effect
 * group: EffectLine words each effect, AppendTrigger says when it starts and ends, and
 * CollectSections gathers item ids. The last two run only for Status and Confirm; Result gets the
 * effects alone. In a trigger group the first row tells the start and the last row the end.
 */
using System.Text;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

// An awakening skill in words: what it changes, when, and on which track pieces.
public static partial class StatusUtility
{
    /// <summary>
    /// Also decides how level_cmp is read: for Result it is the level before, for the others the
    /// level to come.
    /// </summary>
    public enum AwakeningStatusType
    {
        Status,
        Confirm,
        Result,
        Num,
        Invalid = -1,
    }

    private const int AWAKENING_LEVEL_MAX = Definitions.Awakening.MAX_LEVEL;
    private const string COLOR_CHANGE = MenuUtility.GAIN_COLOR,
        EFFECT_FORMAT = "TEXT_ID_AWAKENING_SKILL_EFFECT_VALUE_FORMAT";

    /// <summary>The track pieces on which a trigger fires.</summary>
    public sealed class AwakeningTriggerSectionInfo
    {
        public string TriggerType = "";
        public List<int> ItemIdList = [];
    }

    /// <param name="level">The level shown.</param>
    /// <param name="level_cmp">The level it is compared with; 0 for none.</param>
    public static void GetAwakeningSkillStatusInfo(
        AwakeningStatusType awakening_status_type,
        int awakening_skill_id,
        int level,
        int level_cmp,
        ref string status_string,
        ref List<AwakeningTriggerSectionInfo>? section_list
    )
    {
        // Both outputs are cleared first, so a missing table or a skill without pairs leaves an
        // empty text and a null list, whatever the caller passed in.
        status_string = "";
        section_list = null;
        if (
            MasterDataHolder.MasterDataAwakeningSkillTrigger is not { } triggers
            || MasterDataHolder.MasterDataAwakeningSkillEffect is not { } effects
            || MenuUtility.GetAwakeningSkillTriggerEffectList(awakening_skill_id) is not { Count: > 0 } pairs
        )
            return;
        bool explains = awakening_status_type is AwakeningStatusType.Status or AwakeningStatusType.Confirm;
        var text = new StringBuilder();
        if (explains)
            text.Append(
                $"{MenuUtility.GetAwakeningSkillDescription(awakening_skill_id)}\n{TextTable.GetText("TEXT_ID_AWAKENING_FEATURE_" + awakening_skill_id)}\n\n"
            );
        for (int i = 0; i < pairs.Count; i++)
        {
            // A pair without triggers is left out, but the titles still count by place: if the
            // second of three is skipped, the titles read 1 and 3.
            if (triggers.GetDataByTriggerGroupId(pairs[i].skillTriggerGroupId) is not { Count: > 0 } group)
                continue;
            if (explains)
                CollectSections(group[0], ref section_list);
            text.Append(TextTable.GetText("TEXT_ID_AWAKENING_SKILL_EFFECT_TITLE", i + 1)).Append('\n');
            foreach (AwakeningSkillEffectMaster effect in effects.GetDataByGroupId(pairs[i].skillEffectGroupId))
                text.Append(EffectLine(awakening_status_type, effect, level, level_cmp)).Append('\n');
            text.Append('\n');
            if (explains)
                AppendTrigger(text, group);
            text.Append('\n');
        }
        status_string = text.ToString();
    }

    private static void AppendTrigger(StringBuilder text, List<AwakeningSkillTriggerMaster> group)
    {
        text.Append(TextTable.GetText("TEXT_ID_AWAKENING_SKILL_TRRIGER_TITLE"))
            .Append('\n')
            .Append(getAwakeningTriggerString(group[0]))
            .Append('\n')
            .Append(getAwakeningStringTriggerEndWidthTitle(group));
        // Few triggers need a remark.
        string id = "TEXT_ID_AWAKENING_TRIGGER_TYPE_" + group[0].triggerType.ToUpperInvariant(),
            remark = TextTable.GetText(id);
        // GetText is taken to hand back the id itself when there is no such text, so an equal
        // result means there is no remark to add.
        if (remark != id)
            text.Append(remark).Append('\n');
    }

    private static string EffectLine(AwakeningStatusType type, AwakeningSkillEffectMaster effect, int level, int level_cmp)
    {
        ItemRaceParamUnitsMaster? unit = MasterDataHolder.ItemRaceParamUnits?.GetItemRaceParamUnits(effect.targetParam);
        string name = unit is null ? "" : TextTable.GetText("TEXT_ID_RACE_PARAM_NAME_" + unit.paramUnitsId);
        // Keeps a growing value's change positive in both directions. With calcValue 10 and 2 more
        // per level, and Amount leaving numbers as they are, level 3 gives 14. Confirm against
        // level 4 shows 16 - 14 = 2; Result against level 2 has 12 - 14 = -2, turned round to 2.
        // Result against level 0 shows the whole 14, since level 0 counts as 0.
        float now = At(level),
            change = (At(level_cmp) - now) * (type == AwakeningStatusType.Result ? -1 : 1);
        string shown = Text(now),
            difference = MenuUtility.GetColorText(Text(change), COLOR_CHANGE),
            most = Text(At(AWAKENING_LEVEL_MAX));
        bool grows = effect.skillLevelCalcValue != 0;
        // The order of the cases matters. A Result that grows is settled by the first two: with an
        // earlier level it is stronger, otherwise it is new. A Result that does not grow and is
        // above level 1 drops to the case without level values. The highest level has its own
        // format because there is no further gain to show.
        return type switch
        {
            AwakeningStatusType.Result when grows && level_cmp >= 1 => TextTable.GetText(
                EFFECT_FORMAT + "_STRONGER",
                name,
                shown,
                difference
            ),
            AwakeningStatusType.Result when level <= 1 || grows => TextTable.GetText(EFFECT_FORMAT + "_RESULT", name, shown, difference),
            AwakeningStatusType.Confirm when level <= 0 => TextTable.GetText(EFFECT_FORMAT + "_CONFIRM", name, shown, difference, most),
            _ when !grows => TextTable.GetText(EFFECT_FORMAT + "_NO_LEVEL_CALC_VALUE", name, shown),
            _ when level == AWAKENING_LEVEL_MAX => TextTable.GetText(EFFECT_FORMAT + "_LEVEL_MAX", name, shown),
            _ => TextTable.GetText(EFFECT_FORMAT, name, shown, difference, most),
        };

        // Level 1 gives calcValue alone and each further level adds skillLevelCalcValue once.
        // Below level 1 the skill is not there yet, so the amount is 0.
        float At(int at_level) =>
            at_level < 1 ? 0 : Amount(unit, effect.raceParamCalcType, effect.calcValue + effect.skillLevelCalcValue * (at_level - 1));
        string Text(float amount) => AmountText(unit, effect.raceParamCalcType, amount);
    }

    /// <summary>Conditions on laps and counts have no track pieces of their own.</summary>
    private static void CollectSections(AwakeningSkillTriggerMaster trigger, ref List<AwakeningTriggerSectionInfo>? section_list)
    {
        // A trigger type without a row in the trigger table is passed over in the same way as the
        // lap and count conditions.
        if (
            trigger.triggerType is "lap" or "last_lap" or "le_lap" or "section"
            || MasterDataHolder.MasterDataRaceParamAwakingSkillTrigger?.GetDataByTriggerType(trigger.triggerType) is not { } kind
        )
            return;
        // The way from trigger to track piece has three steps: the trigger type gives a
        // simTriggerType, that gives places with a section name and lane type, and these give the
        // sections whose itemId is collected.
        foreach (
            RaceCourseSimulatorParamMaster place in MasterDataHolder.MasterDataRaceCourseSimulatorParam?.GetDataByTriggerType(
                kind.simTriggerType
            ) ?? []
        )
        {
            foreach (
                RaceCourseParamMaster section in MasterDataHolder.MasterDataRaceCourseParam?.GetDataByName(
                    place.courseSectionName,
                    place.laneType
                ) ?? []
            )
            {
                // The list is made only when a first section turns up, so null tells the caller
                // that there are no track pieces to show.
                section_list ??= [];
                // Pairs with the same trigger type share one entry, and an item id is added to it
                // only once, though several lanes or places may lead to the same piece.
                if (section_list.Find(known => known.TriggerType == trigger.triggerType) is not { } info)
                    section_list.Add(info = new() { TriggerType = trigger.triggerType });
                if (!info.ItemIdList.Contains(section.itemId))
                    info.ItemIdList.Add(section.itemId);
            }
        }
    }

    private static string getSectionName(string trigger_type) =>
        TextTable.GetText("TEXT_ID_TRIGGER_TYPE_" + trigger_type.ToUpperInvariant());

    /// <summary>
    /// Exact names come first, then the patterns, and the last case takes any other type as a
    /// section with a count. A type that begins with course_effect_ and also contains
    /// _through_start is worded as the latter, because that case stands earlier.
    /// </summary>
    private static string getAwakeningTriggerString(AwakeningSkillTriggerMaster trigger) =>
        trigger.triggerType switch
        {
            "" => "",
            "lap" => TextTable.GetText("TEXT_ID_AWAKENING_SKILL_EFFECT_LAP", trigger.triggerValue),
            "last_lap" => TextTable.GetText("TEXT_ID_AWAKENING_SKILL_EFFECT_LAST_LAP"),
            "le_lap" => TextTable.GetText("TEXT_ID_AWAKENING_SKILL_EFFECT_LE_LAP", trigger.triggerValue),
            "section" => TextTable.GetText("TEXT_ID_AWAKENING_SKILL_EFFECT_SCTION", trigger.triggerValue),
            var type when type.Contains("_through_start", StringComparison.Ordinal) => TextTable.GetText(
                "TEXT_ID_AWAKENING_SKILL_EFFECT_THROUGH_START",
                getSectionName(type)
            ),
            var type when type.StartsWith("course_effect_", StringComparison.Ordinal) => TextTable.GetText(
                "TEXT_ID_AWAKENING_SKILL_EFFECT_COURSE_EFFECT",
                getSectionName(type)
            ),
            var type => TextTable.GetText("TEXT_ID_AWAKENING_SKILL_EFFECT_SECTION_COUNT", getSectionName(type), trigger.triggerValue),
        };

    /// <summary>How long it lasts, when a distance ends it.</summary>
    private static string getAwakeningTriggerEndString(AwakeningSkillTriggerMaster trigger) =>
        trigger.triggerType.Contains("_through_end", StringComparison.Ordinal)
            ? TextTable.GetText("TEXT_ID_AWAKENING_SKILL_EFFECT_THROUGH_END", trigger.triggerValue / 10000f)
            : "";

    /// <summary>
    /// The title appears only together with an end text, which needs a last trigger whose type
    /// contains _through_end. Its value is divided by 10000 for display, so 25000 is shown as 2.5.
    /// </summary>
    private static string getAwakeningStringTriggerEndWidthTitle(List<AwakeningSkillTriggerMaster> group)
    {
        string end = group.Count == 0 ? "" : getAwakeningTriggerEndString(group[^1]);
        return end.Length == 0 ? "" : $"{TextTable.GetText("TEXT_ID_AWAKENING_SKILL_TRRIGER_TITLE_END")}\n{end}\n";
    }
}

/*
 * Builds the grid of a season race from a player's card: the rivals, the seed and the plan that is
 * run. Rivals are looked up by the time that a machine of the card's strength takes on the week's
 * course, so a change of the card's form changes who comes next. Callers pick the rivals first and
 * hand them to Race, which adds the player's own machine.
 */
namespace Tavrin.Server.Races;

/// <summary>Who starts in a race of the season cup: the entered machine, and rivals that are as strong as the card says.</summary>
internal sealed class SeasonGrid(Request request)
{
    private readonly SeasonPlan m_plan = request.Server.Seasons;

    /// <summary>How strong the rivals have become.</summary>
    public double StrengthOf(SeasonCardDocument card) => m_plan.Classes[card.Class].Strength + card.Form;

    public List<Starter> Rivals(SeasonCardDocument card, SeasonWeek week)
    {
        double strength = StrengthOf(card);
        bool jumps = week.Course.Track.HasJump;
        // One lane is the player's, so a course with four lanes takes three offsets: rivals at
        // -0.06, 0 and +0.03 around the card's strength. There are four offsets, so no more than
        // four rivals are asked for.
        double[] spread = [-0.06, 0, 0.03, 0.06];
        int awakened = m_plan.RulesOf(week.Id).Contains(SkillRules.NoAwakening) ? 0 : RivalBook.AwakenedAt(strength);
        return
        [
            .. request
                .Server.Rivals.Nearest(
                    week.Course.CourseId,
                    spread.Take(week.Course.Lanes - 1).Select(more => week.Course.TimeOf(strength + more))
                )
                .Select(rival => Dressed(request.Server.Rivals.Make(rival, jumps, (0, 250), awakened: awakened), card)),
        ];
    }

    /// <summary>
    /// The slot's start goes in, not its index, because an extra race renumbers the slots after it.
    /// The same card and start give the same seed again.
    /// </summary>
    public ulong SeedOf(SeasonCardDocument card, SeasonSlot slot) => Chance.Mix(request.Player.Seed, "seasonRace", card.Id, slot.StartAt);

    public RacePlan Race(SeasonCardDocument card, SeasonWeek week, SeasonSlot slot, List<Starter> rivals)
    {
        Machine own = Classed(card);
        return new RacePlan
        {
            Category = Definitions.RaceCategory.OFFICIAL,
            RaceId = SeasonRaces.IdOf(card.Id, slot),
            Name = week.Name,
            Course = week.Course.Record(),
            Laps = week.Course.Laps,
            Own = new Starter(
                own,
                request.Player.Name,
                MachineBuild.OfValues(RaceCatalogue.Default, card.Values, own.machinePartsSettingList)
            )
            {
                OldBest = card.BestTime > 0 ? card.BestTime : -1,
            },
            Rivals = rivals,
            StartLane = ChoiceDocument.StartLane(request, Definitions.RaceCategory.OFFICIAL),
        };
    }

    /// <summary>The entered machine as it races this season. It keeps its skills for the next one.</summary>
    private Machine Classed(SeasonCardDocument card)
    {
        // Writing and reading it back makes a separate machine. The class level and skill changes
        // below would otherwise land in the card, whose machine is handed on to the next season.
        // The card must hold a machine.
        Machine machine = Json.Read<Machine>(Json.WriteBytes(card.Machine!))!;
        machine.classLevel = m_plan.Classes[card.Class].Record;
        SkillRules.Silence(request.Server.Masters, machine.machinePartsSettingList, m_plan.RulesOf((int)card.Id));
        return machine;
    }

    private Starter Dressed(Starter rival, SeasonCardDocument card)
    {
        rival.Machine.classLevel = m_plan.Classes[card.Class].Record;
        return rival;
    }
}

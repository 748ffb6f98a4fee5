/*
 * Keeps the machine documents of a player and derives from them what races, panels and other
 * players see. Nearly all of it runs through Settings, which turns the positions into parts:
 * Record, Stars and the panel values start from that list, and Copy from the record that holds it.
 * Lookups of parts go by the owner of the machine, so these methods also work for machines of
 * other players, while Get, All and Make stay with the asking player. Writing goes through Save,
 * which also makes PartBox forget which parts are in use.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Server.Races;

namespace Tavrin.Server.Garage;

/// <summary>The asking player's machines, and any player's machine as others and races see it.</summary>
public sealed class Machines(Request request)
{
    private readonly Store m_store = request.Store;

    /// <summary>In garage order.</summary>
    public IEnumerable<MachineDocument> All => m_store.All<MachineDocument>(request.UserId).OrderBy(machine => machine.Slot);

    /// <summary>
    /// Looks only among the asking player's machines, so the number of someone else's machine is
    /// refused like an unknown one.
    /// </summary>
    public MachineDocument Get(long id) =>
        m_store.Find<MachineDocument>(request.UserId, id) ?? throw new Refusal(ErrorCode.GAME_MACHINE_UNKNOWN_DATA);

    /// <summary>A new machine in the first free slot.</summary>
    public MachineDocument Make(SortedDictionary<int, long> positions)
    {
        // A gap is filled before a higher slot is used: with 0, 1 and 3 taken and a limit of 5,
        // the new machine gets 2. When every slot below the limit for the player's level is taken,
        // the search ends in -1.
        HashSet<int> taken = [.. All.Select(machine => machine.Slot)];
        int slot = Enumerable
            .Range(0, request.Server.Levels.MachineSlots(request.Player.Level))
            .FirstOrDefault(slot => !taken.Contains(slot), -1);
        // Refuses before a number is drawn and anything is stored.
        request.Require(slot >= 0, ErrorCode.GAME_MACHINE_OVER_MAX_COUNT);
        MachineDocument machine = new()
        {
            Owner = request.UserId,
            Id = m_store.NextId<MachineDocument>(0, everywhere: true),
            Slot = slot,
            Name = NameOf(positions),
            Positions = positions,
        };
        // Goes through Save of this class and not straight to the store, because PartBox must
        // learn that these parts are now on a machine.
        Save(machine);
        return machine;
    }

    /// <summary>A machine carries only some laser parts.</summary>
    public static bool HasRoomForLasers(Masters masters, IEnumerable<MachinePartsSetting> settings) =>
        settings.Count(setting =>
            !MachinePositions.IsVisualBodyPartsPosition(setting.positionId)
            && setting.parts is { } parts
            && masters.Find<ItemPartsParamMaster>(parts.partsId)?.specialPartsFlag == Definitions.Item.SPECIAL_PARTS_FLAG_LASER
        ) <= Definitions.Machine.LASER_PARTS_MACHINE_SETTING_LIMIT;

    /// <summary>
    /// Change a machine's positions and then call this, not the store. PartBox caches the numbers
    /// of the parts on machines, and without the second call it would go on answering from the
    /// positions before the change.
    /// </summary>
    public void Save(MachineDocument machine)
    {
        m_store.Save(machine);
        request.Service<PartBox>().MachinesChanged();
    }

    /// <summary>The machine as it races and as it is shown: a copy that later changes in the garage don't touch.</summary>
    /// <param name="lent">Another body than its own, lent for one race.</param>
    public Machine Record(MachineDocument machine, Item? lent = null)
    {
        // Looks up the owner, who may be another player than the one asking. That player's
        // document has to exist.
        PlayerDocument player = m_store.Find<PlayerDocument>(machine.Owner)!;
        // The same list goes into the record and into the calculation of its basic values, so a
        // lent body counts in both. The values are worked out with the standard cells, which the
        // record also names as its battery.
        List<MachinePartsSetting> settings = Settings(machine, lent);
        return new Machine
        {
            machineId = machine.Id,
            profileId = player.ProfileId,
            name = machine.Name,
            machinePartsSettingList = settings,
            calcBasicParams = MachineValues.CalcBasicParams(RaceTables.Default, Values(machine, settings, lent: lent)),
            addParamItemIdList = [MachineBuild.StandardCells],
            classLevel = request.Service<Seasons>().ClassOf(machine.Owner),
            userDisplayData = Shown.Display(player),
        };
    }

    /// <param name="skillRules">What the race silences that the copy is for.</param>
    public MachineCopy Copy(MachineDocument machine, IEnumerable<int>? skillRules = null)
    {
        // The order matters: the silencing works on the list inside the record, and Values then
        // reads that very list, so the copied values follow the rules of the race. The values are
        // keyed by race parameter, so each parameter may occur only once among them; a second one
        // would make ToDictionary throw.
        Machine record = Record(machine);
        SkillRules.Silence(request.Server.Masters, record.machinePartsSettingList, skillRules ?? []);
        return new MachineCopy
        {
            Record = record,
            Values = Values(machine, record.machinePartsSettingList).ToDictionary(value => value.Unit.raceParam, value => value.Total),
            Customizes = Customizes(machine),
            OverLimit = OverLimit(machine),
        };
    }

    /// <summary>Everything that its status panel counts, and so what it races with.</summary>
    public List<MachineValue> Values(MachineDocument machine) => Values(machine, Settings(machine));

    /// <summary>What was done to the parts, for those who look at the machine.</summary>
    public List<CustomizeInstance> Customizes(MachineDocument machine) =>
        [
            .. Parts(machine)
                .Select(part => new CustomizeInstance
                {
                    instanceId = part.Id,
                    slotMax = part.Rarity,
                    customizeSlotList = part.Customize,
                }),
        ];

    /// <summary>
    /// Only the body carries this count. It is 0 when the machine has no body position or the
    /// number there finds no part.
    /// </summary>
    public int OverLimit(MachineDocument machine) =>
        machine.Positions.TryGetValue(Definitions.PositionId.BODY, out long body)
            ? m_store.Find<PartDocument>(machine.Owner, body)?.OverLimit ?? 0
            : 0;

    /// <summary>
    /// Gives one setting per position, in the order of the positions. A number whose part the owner
    /// no longer has yields no setting at all, so callers can't count on one entry for each
    /// position.
    /// </summary>
    public List<MachinePartsSetting> Settings(MachineDocument machine, Item? lent = null)
    {
        List<MachinePartsSetting> settings = [];
        foreach ((int position, long id) in machine.Positions)
        {
            if (lent is not null && position == Definitions.PositionId.BODY)
            {
                // A lent body replaces the own one only where the machine has a body position. It
                // keeps its own instance number, by which Values recognises it and takes its
                // customizing from the lent item and not from the owner's parts.
                settings.Add(new MachinePartsSetting { positionId = position, parts = PartBox.OnMachine(lent) });
            }
            else if (id < 0)
            {
                // The sign is turned to get the item id: -1200 becomes partsId 1200. The dummy
                // flag marks the entry as no real part, so Stars passes over it, and it has no
                // instance number because nothing in the store stands behind it.
                settings.Add(
                    new MachinePartsSetting
                    {
                        positionId = position,
                        parts = new MachineParts
                        {
                            partsId = (int)-id,
                            rarity = 1,
                            dummyFlag = 1,
                        },
                    }
                );
            }
            else if (m_store.Find<PartDocument>(machine.Owner, id) is { } part)
            {
                settings.Add(new MachinePartsSetting { positionId = position, parts = PartBox.OnMachine(part) });
            }
        }
        return settings;
    }

    /// <summary>The lowest rarity of the parts with which it races, without those that can't evolve; 0 while one is missing.</summary>
    public int Stars(MachineDocument machine)
    {
        // Visual body parts, dummies and parts without default customize slots don't count.
        // Rarities of 5, 4 and 6 among the rest give 4; if nothing is left to count,
        // DefaultIfEmpty supplies the 0 that Min would otherwise throw for.
        List<MachinePartsSetting> settings = Settings(machine);
        return MachinePositions.FirstMissing(settings) != 0
            ? 0
            : settings
                .Where(setting =>
                    setting.parts is { dummyFlag: 0, partsId: var part }
                    && !MachinePositions.IsVisualBodyPartsPosition(setting.positionId)
                    && request.Server.Masters.Find<ItemPartsParamMaster>(part) is { customizeDefaultSlotCount: > 0 }
                )
                .Select(static setting => setting.parts!.rarity)
                .DefaultIfEmpty()
                .Min();
    }

    /// <summary>The same with parts that a race has changed.</summary>
    public List<MachineValue> Values(
        MachineDocument machine,
        List<MachinePartsSetting> settings,
        int battery = MachineBuild.StandardCells,
        Item? lent = null
    ) =>
        MachineValues.Of(
            RaceTables.Default,
            settings,
            parts =>
                parts.instanceId == lent?.instanceItemId
                    ? lent.customizeList
                    : m_store.Find<PartDocument>(machine.Owner, parts.instanceId)?.Customize,
            [battery],
            lent?.styleLevelOverLimitCount ?? OverLimit(machine)
        );

    /// <summary>
    /// Negative numbers are no parts and are left out. A number that stands at several positions
    /// gives its part once, and numbers without a stored part are dropped.
    /// </summary>
    private IEnumerable<PartDocument> Parts(MachineDocument machine) =>
        machine
            .Positions.Values.Where(id => id > 0)
            .Distinct()
            .Select(id => m_store.Find<PartDocument>(machine.Owner, id))
            .OfType<PartDocument>();

    /// <summary>
    /// A new machine is called after the catalogue row of its body. It searches the asking player's
    /// parts, which fits because Make creates machines for that player alone.
    /// </summary>
    private string NameOf(SortedDictionary<int, long> positions) =>
        positions.TryGetValue(Definitions.PositionId.BODY, out long body)
        && m_store.Find<PartDocument>(request.UserId, body) is { } part
        && RaceCatalogue.Default.Parts.TryGetValue(part.ItemId, out CataloguePart? row)
            ? row.Name
            : "";
}

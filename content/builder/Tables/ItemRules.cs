using Tavrin.Protocol;
using Tavrin.Protocol.Master;

namespace Tavrin.Content.Tables;

/// <summary>Item tables that follow from the lists of parts and items.</summary>
internal static class ItemRules
{
    // An id is category × 10,000,000 + sub-category index × 100,000 + number × 100 + variation.
    /// <summary>Parts of one kind share a type; a chassis that opens positions has its own, so that rules can ask for it.</summary>
    public static int TypeOf(TableSources sources, int itemId) =>
        sources.Race.ChassisOpens.Values.Contains(itemId) ? itemId / 100 : ItemID.GetSubCategory(itemId);

    /// <summary>The kind of a chassis, or the kinds that a part fits: K4 stands for the one in three pieces.</summary>
    private static int ChassisKinds(TableSources sources, int itemId)
    {
        const int plain = Definitions.Item.PROPRIETY_CHASSIS_TYPE_FLAG_K1 | Definitions.Item.PROPRIETY_CHASSIS_TYPE_FLAG_K2;
        const int in_pieces = Definitions.Item.PROPRIETY_CHASSIS_TYPE_FLAG_K4;
        IReadOnlyDictionary<int, int> openedBy = sources.Race.ChassisOpens;
        int[] positions = sources.Race.Parts[itemId].Positions;
        if (positions.Contains(Definitions.PositionId.CHASSIS))
            return openedBy.Values.Contains(itemId) ? in_pieces : plain;
        return positions.All(openedBy.ContainsKey) ? in_pieces : plain | in_pieces;
    }

    private static int Special(TableSources sources, int itemId) =>
        sources.Race.Parts[itemId].IsLaser ? Definitions.Item.SPECIAL_PARTS_FLAG_LASER : 0;

    /// <summary>All items with their names: the one place that decides which ids exist.</summary>
    public static SortedDictionary<int, string> Names(TableSources sources)
    {
        var names = new SortedDictionary<int, string>();
        foreach (Tsv.Row row in sources.ItemList.Rows)
        {
            if (!names.TryAdd(row.Int("itemId"), row["name"]))
            {
                throw row.Wrong($"item {row["itemId"]} stands here twice");
            }
        }
        MenuCatalogue catalogue = sources.Catalogue;
        var parts = catalogue.Parts.ToDictionary(p => p.Id, p => p.Name);
        foreach (Tsv.Row row in sources.PartList.Rows)
        {
            if (!parts.TryGetValue(row.Int("itemId"), out string? name))
            {
                throw row.Wrong($"part {row["itemId"]} is not in {MenuCatalogue.FilePath}");
            }
            names.TryAdd(row.Int("itemId"), name);
            names.TryAdd(row.Int("packageId"), "Wrapped " + NameInPackage(sources, row, name));
            if (Evolves(row))
                names.TryAdd(row.Int("evolutionItemId"), name + " material");
        }
        catalogue.Kits.ForEach(kit => names.TryAdd(kit.Id, kit.Name));
        catalogue.Pieces.ForEach(piece => names.TryAdd(piece.Id, Capital(piece.Name)));
        catalogue.GroupPieces.ForEach(piece => names.TryAdd(piece.Id, Capital(piece.Name)));
        catalogue.FixedItems.ForEach(item => names.TryAdd(item[0].GetInt32(), item[1].GetString()!));
        return names;
    }

    /// <summary>A package with wheels or tyres for both axles isn't called after those in front.</summary>
    public static string NameInPackage(TableSources sources, Tsv.Row part, string name) =>
        sources.SetList.Rows.Any(row => row["packageId"] == part["packageId"]) ? name.Replace(" (front)", "") : name;

    public static IEnumerable<ItemMaster> Items(TableSources sources)
    {
        // A package and a material are sorted with their part.
        var sortedWith = new Dictionary<int, int>();
        foreach (Tsv.Row row in sources.PartList.Rows)
            sortedWith[row.Int("packageId")] = sortedWith[row.Int("evolutionItemId")] = row.Int("itemId");
        return Names(sources)
            .Keys.Select(id => new ItemMaster
            {
                itemId = id,
                category = ItemID.GetCategory(id),
                subCategory = ItemID.GetSubCategory(id),
                name = "TEXT_ID_ITEM_NAME_" + id,
                sortId = ItemID.GetSubCategory(sortedWith.GetValueOrDefault(id, id)),
            });
    }

    public static IEnumerable<ItemPartsParamMaster> Parts(TableSources sources) =>
        sources.PartList.Rows.Select(row =>
        {
            int id = row.Int("itemId");
            return new ItemPartsParamMaster
            {
                itemId = id,
                proprietyGroupId = ItemID.GetSubCategory(id),
                proprietyChassisType = ChassisKinds(sources, id),
                itemTypeId = TypeOf(sources, id),
                specialPartsFlag = Special(sources, id),
                lotterySeriesId = Series(row),
                transplantGroupId = row.Int("transplantGroupId"),
                outerDiameter = Diameter(sources, row),
                customizeDefaultSlotCount = row.Int("customizeDefaultSlotCount"),
                attribute = row.Int("attribute"),
                isUseAutoSetting = true,
                recycleRewardItemId = row.Int("evolutionItemId"),
                recycleAddCoinQuantity = row.Int("recycleAddCoinQuantity"),
            };
        });

    /// <summary>What a package holds: its part, or what the list of sets says.</summary>
    public static IEnumerable<ItemUnopenedContentsMaster> Contents(TableSources sources)
    {
        ILookup<int, Tsv.Row> sets = sources.SetList.Rows.ToLookup(row => row.Int("packageId"));
        var positions = sources.Catalogue.Parts.ToDictionary(part => part.Id, part => part.Positions![0]);
        return sources
            .PartList.Rows.Where(row => !sets.Contains(row.Int("packageId")))
            .Select(row => new ItemUnopenedContentsMaster
            {
                itemId = row.Int("packageId"),
                contentsItemId = row.Int("itemId"),
                positionId = positions[row.Int("itemId")],
                quantity = row.Int("packageQuantity"),
            })
            .Concat(
                sources.SetList.Rows.Select(row => new ItemUnopenedContentsMaster
                {
                    itemId = row.Int("packageId"),
                    contentsItemId = row.Int("itemId"),
                    positionId = row.Int("positionId"),
                    quantity = 1,
                })
            );
    }

    /// <summary>A package shows the values of the first part in it. Kits show nothing of the kind.</summary>
    public static IEnumerable<ItemUnopenedPartsParamMaster> Packages(TableSources sources)
    {
        var parts = sources.PartList.Rows.ToDictionary(row => row.Int("itemId"));
        foreach (ItemUnopenedContentsMaster package in Contents(sources).DistinctBy(c => c.itemId))
        {
            if (ItemID.GetSubCategory(package.itemId) == 201 || !parts.TryGetValue(package.contentsItemId, out Tsv.Row? part))
                continue;
            yield return new ItemUnopenedPartsParamMaster
            {
                itemId = package.itemId,
                otherDiameter = Diameter(sources, part),
                attribute = part.Int("attribute"),
                specialPartsFlag = Special(sources, package.contentsItemId),
                lotterySeriesId = Series(part),
                recycleRewardItemId = part.Int("evolutionItemId"),
                recycleAddCoinQuantity = part.Int("recycleAddCoinQuantity"),
                defaultSkillIdList = sources.PackageSkills.GetValueOrDefault(package.itemId, []),
            };
        }
    }

    public static IEnumerable<ItemPartsAwakeningParamMaster> Awakening(TableSources sources) =>
        sources.PartList.Rows.Select(row => new ItemPartsAwakeningParamMaster
        {
            itemId = row.Int("itemId"),
            skillGroupId = row.Int("skillGroupId"),
            skillSlotMax = row.Int("skillSlotMax"),
        });

    /// <summary>Parts without slots, such as wings and drivers, don't, and have no material.</summary>
    public static bool Evolves(Tsv.Row part) => part.Int("evolutionItemId") != 0;

    /// <summary>A part evolves with its own material first, then with the common one.</summary>
    public static IEnumerable<ItemEvolutionAvailableMaster> Evolution(TableSources sources) =>
        sources
            .PartList.Rows.Where(Evolves)
            .SelectMany(row =>
                new[] { row.Int("evolutionItemId"), 76000000 }.Select(material => new ItemEvolutionAvailableMaster
                {
                    itemId = row.Int("itemId"),
                    availableItemId = material,
                })
            );

    public static IEnumerable<ItemEvolutionAvailableSpecialMaster> SpecialEvolution(TableSources sources) =>
        sources
            .PartList.Rows.Where(Evolves)
            .Select(row => new ItemEvolutionAvailableSpecialMaster { itemId = row.Int("itemId"), availableItemId = 76100000 });

    public static IEnumerable<ItemEvolutionAvailableAdvancedMaster> AdvancedEvolution(TableSources sources) =>
        sources
            .PartList.Rows.Where(Evolves)
            .Select(row => new ItemEvolutionAvailableAdvancedMaster { itemId = row.Int("itemId"), availableItemId = 76200000 });

    public static IEnumerable<ItemCourseParamMaster> CoursePieces(TableSources sources) =>
        sources
            .Catalogue.Pieces.Select(p => (p.Id, p.SectionType))
            .Concat(sources.Catalogue.GroupPieces.Select(p => (p.Id, p.SectionType)))
            .OrderBy(p => p.Id)
            .Select(p => new ItemCourseParamMaster { itemId = p.Id, sectionType = p.SectionType });

    /// <summary>One direction only: clients count a group's rows as its pieces, and the mirrored form has the same ones.</summary>
    public static IEnumerable<ItemCourseGroupSectionMaster> GroupPieces(TableSources sources) =>
        sources.Catalogue.GroupPieces.SelectMany(piece =>
            piece.Members.Select(member => new ItemCourseGroupSectionMaster
            {
                itemId = piece.Id,
                includeItemId = member[0],
                includeItemDirection = member[1],
            })
        );

    /// <summary>Special parts belong to a series, whose logo and light they carry.</summary>
    private static int Series(Tsv.Row part) => part["series"] == "" ? 0 : part.Int("series");

    /// <summary>What the menus show behind a tyre's or roller's name, in millimetres.</summary>
    private static int Diameter(TableSources sources, Tsv.Row part) =>
        part["outerDiameter"] != ""
            ? part.Int("outerDiameter")
            : sources.Race.Parts[part.Int("itemId")].Params.GetValueOrDefault("tireSize") / 1000;

    private static string Capital(string name) => char.ToUpperInvariant(name[0]) + name[1..];
}

/*
 * Checks that packed data is loaded as the class it names, nested rows included, and that a built
 * template is freed once nobody holds it.
 */
using System.Runtime.CompilerServices;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

[SceneData]
public sealed class ColourRow
{
    public int ID;
    public Color Color1;
}

public sealed class ColourTable : EngineObject
{
    /// <summary>
    /// The data fills this private field by its name, so "m_rows" in the test must match it.
    /// </summary>
    [SceneData]
    private List<ColourRow> m_rows = [];
    public List<ColourRow> Rows => m_rows;
}

public sealed class ObjectDataTests : EngineTest
{
    [Fact]
    public void A_table_comes_back_as_its_class_with_its_rows()
    {
        StructData Row(int id, Color color) => new([("ID", id), ("Color1", color)]);
        var writer = new AssetPackWriter();
        writer.Add(
            "Race/Colours",
            new ObjectData { Type = "ColourTable" }.With("m_rows", new object[] { Row(3, Color.Red), Row(8, Color.Blue) })
        );
        writer.Add("Race/Unknown", new ObjectData { Type = "NobodyWroteThis" });
        App.Assets.Mount(AssetPack.Open("test", writer.ToArray()));

        ColourTable? table = App.Assets.Load<ColourTable>("Race/Colours");

        Assert.NotNull(table);
        Assert.Equal([(3, Color.Red), (8, Color.Blue)], table.Rows.Select(r => (r.ID, r.Color1)));
        // No class has the name in this entry, so loading gives null even when the base class is
        // asked for.
        Assert.Null(App.Assets.Load<EngineObject>("Race/Unknown"));
    }

    [Fact]
    public void A_template_goes_with_the_last_who_knows_it()
    {
        WeakReference root = Build();
        GC.Collect();
        Assert.False(root.IsAlive);

        // Inlined, the template could stay referenced from the test's own frame, and the
        // collection would not free it.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference Build() =>
            new(NodeTemplate.Build(new NodeData { Name = "scenery" }, new AssetSource(App.Assets, pack: null, path: "")).Root);
    }
}

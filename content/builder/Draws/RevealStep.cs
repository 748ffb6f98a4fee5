/*
 * Builds the one object that tells the draw screen how to play its reveal, from a table with a row
 * for each pattern. The rows become the list of patterns in the order of the table, and a second
 * list refers to one picture for each rarity.
 */
using Tavrin.Engine;

namespace Tavrin.Content.Draws;

/// <summary>How drawn items are revealed, from the plainest to the finest.</summary>
internal sealed class RevealStep : Step
{
    private const string Table = "content/draws/reveal.tsv";
    /// <summary>
    /// Rarities count from 0, so the references run from rare/0 to rare/7. A change here needs
    /// pictures to match.
    /// </summary>
    private const int Rarities = 8;

    public override string Name => "reveal of draws";

    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        // Both blur layers take the same picture, from the "light" column. "lid" and "card" must
        // be whole numbers, since int.Parse throws on anything else, an empty cell included.
        yield return new Piece("patterns", build => build.BuiltIn(
                "Menu/Gasha/GashaResultDemoData",
                new ObjectData { Type = "MenuGashaResultDemoData" }
                    .With(
                        "m_demo_pattern_list",
                        Tables
                            .Tsv.Read(build, Table)
                            .Rows.Select(row =>
                                (object)
                                    new StructData([
                                        ("AnimStateName", row["state"]),
                                        ("Blur1Sprite", new AssetRef(row["light"])),
                                        ("Blur2Sprite", new AssetRef(row["light"])),
                                        ("BgSprite", new AssetRef(row["back"])),
                                        ("ShutterSE", int.Parse(row["lid"])),
                                        ("ResultSE", int.Parse(row["card"])),
                                    ])
                            )
                            .ToArray()
                    )
                    .With(
                        "m_rarity_sprite_list",
                        Enumerable.Range(0, Rarities).Select(rarity => (object)new AssetRef("rare/" + rarity)).ToArray()
                    )
            ));
    }
}

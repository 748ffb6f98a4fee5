/*
 * Writes the special move's effects as five prefabs and one data asset that refers to them. The
 * local functions Flash, Burst and Ribbon make a new node at each call, since start and landing
 * use the same kinds with other values, while wake and wind are made once. Add bundles a group of
 * nodes as one prefab and enters its path in the data. The data is bundled last, when all five
 * references are in it.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

internal static partial class RaceEffects
{
    /// <summary>The whirl of a special move: a flash at the run-up, ribbons that the spin twists, wind, and a burst at the
    /// landing.</summary>
    private static void WriteSpecialMove(PieceBuild build)
    {
        Color ice = Color.Parse("BFF3FF"),
            blue = Color.Parse("28A8FF"),
            gold = Color.Parse("FFCF24");
        // The effects' common centre, .022 above the origin; flash, burst, ribbons and wake are
        // all placed from it.
        Vector3 middle = new(0, .022f, 0);
        // Half a turn about Y takes +Z to -Z, and -90 degrees about X takes +Z to +Y.
        Quaternion backwards = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI),
            upwards = Quaternion.CreateFromAxisAngle(Vector3.UnitX, -MathF.PI / 2);

        NodeData Flash(float size, Color colour) =>
            Particles(
                "flash",
                "glow",
                new()
                {
                    Burst = 1,
                    Duration = .05f,
                    IsInWorld = false,
                    Life = new(.22f),
                    Size = new(size),
                    EndSize = 2.2f,
                    StartColor = colour,
                    EndColor = colour with { A = 0 },
                },
                middle * 3
            ); // over the walls, which would cut it
        NodeData Burst(int amount, float spread, Quaternion way) =>
            Particles(
                "burst",
                "spark",
                new()
                {
                    Burst = amount,
                    Duration = .05f,
                    Life = new(.15f, .4f),
                    Speed = new(.6f, 1.8f),
                    Size = new(.003f, .006f),
                    EndSize = .4f,
                    SpreadDegrees = spread,
                    Gravity = 3,
                    Stretch = .02f,
                    StartColor = gold,
                    EndColor = blue with { A = .2f },
                },
                middle,
                way
            );
        NodeData Ribbon(int number)
        {
            var ribbon = new NodeData
            {
                Name = "ribbon",
                Position = middle + new Vector3(MathF.Cos(number * MathF.Tau / 3), MathF.Sin(number * MathF.Tau / 3), -.5f) * .062f,
            };
            ribbon
                .Add("TrailRenderer")
                .With("Seconds", .16f)
                .With("Width", .012f)
                .With("Color", number == 0 ? gold : blue)
                .With("m_materials", new object[] { new AssetRef(TemplateWriter.MaterialPath("ribbon")) });
            return ribbon;
        }
        // At 220 a second and lives of .12 to .3 s, about 220 * .21 = 46 sparks are in the air at
        // once.
        NodeData wake = Particles(
            "wake",
            "spark",
            new()
            {
                PerSecond = 220,
                Duration = 1,
                IsLooping = true,
                Life = new(.12f, .3f),
                Speed = new(.2f, .9f),
                Size = new(.002f, .005f),
                EndSize = .3f,
                SpreadDegrees = 75,
                Stretch = .02f,
                StartColor = ice,
                EndColor = blue with { A = 0 },
            },
            middle,
            backwards
        );
        // From far ahead of the lens towards it and past it.
        NodeData wind = Particles(
            "wind",
            "spark",
            new()
            {
                PerSecond = 200,
                Duration = 1,
                IsLooping = true,
                IsInWorld = false,
                Life = new(.22f, .3f),
                Speed = new(1.1f, 1.5f),
                Size = new(.0012f, .0024f),
                SpreadDegrees = 11,
                Stretch = .06f,
                StartColor = blue with { A = .1f },
                EndColor = Color.White,
            },
            new Vector3(0, 0, .5f),
            backwards
        );

        var data = new ObjectData { Type = "TornadoEffectData" };
        // The start throws 24 sparks with a spread of 180 degrees and no turn; the landing below
        // throws 48 within 80, turned upwards.
        Add("m_start_effect", "start", Flash(.07f, blue), Burst(24, 180, Quaternion.Identity));
        Add("m_roll_effect", "roll", Ribbon(0), Ribbon(1), Ribbon(2));
        Add("m_end_effect", "end", Flash(.08f, gold), Burst(48, 80, upwards));
        Add("m_camera_effect", "camera", wind);
        // Kept apart from the ribbons in a prefab and field of its own, though both belong to the
        // roll.
        Add("m_roll_effect_for_root", "wake", wake);
        build.Bundle(Bundle, "Data/TornadoEffectData.asset", data);

        void Add(string field, string name, params NodeData[] parts)
        {
            var effect = new NodeData { Name = "tornado_" + name };
            effect.Children.AddRange(parts);
            // The bundled path and the one in the reference below must stay the same, for example
            // Prefab/tornado_start.prefab.
            build.Bundle(Bundle, $"Prefab/{effect.Name}.prefab", effect);
            data.With(field, new AssetRef($"Prefab/{effect.Name}.prefab"));
        }
    }
}

/*
 * Turns text into a value of a wanted type. Convert tries the kinds of types in a fixed order and
 * calls itself for the items of lists and the fields of records; a loaded asset passes through
 * Fit, which picks the part that suits the type. Constant is told no type and judges by the text
 * alone, with a string as its last resort.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using System.Reflection;

namespace Tavrin.Engine;

/// <summary>Values as scenes write them: yes and no, numbers, names, assets by path, lists with blanks between.</summary>
internal static class SceneText
{
    public static object? Convert(string text, Type type, AssetSource assets)
    {
        // An int? is read as an int, so empty text throws there instead of giving null.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string))
            return text;
        // Comes before the primitives, of which bool is one: ChangeType would refuse yes and no.
        if (type == typeof(bool))
            return text switch
            {
                "yes" or "true" => true,
                "no" or "false" => false,
                _ => throw new FormatException("yes or no is wanted"),
            };
        if (type.IsEnum)
            return Enum.Parse(type, text, ignoreCase: true);
        if (type == typeof(Color))
            return TextTags.TryColor(text, out Color color) ? color : Color.Parse(text);
        if (type.IsPrimitive)
            return System.Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        string[] words = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        // One word makes one item, so items that need several words, such as Vector3, fail; blank
        // text gives an empty list.
        if (type.IsArray || typeof(IList).IsAssignableFrom(type))
        {
            Type item = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
            var array = Array.CreateInstance(item, words.Length);
            for (int i = 0; i < words.Length; i++)
                array.SetValue(Convert(words[i], item, assets), i);
            // The list type needs a constructor that takes the items; the array goes in as its
            // single argument.
            return type.IsArray ? array : Activator.CreateInstance(type, array);
        }
        if (typeof(DataAsset).IsAssignableFrom(type))
            return DataAsset.Get(type, text);
        if (typeof(EngineObject).IsAssignableFrom(type))
            return text is "none" or "" ? null
                : assets.Load<EngineObject>(text) is { } asset ? Fit(asset, type)
                : throw new InvalidDataException("there is no such asset");
        // Records pass here too, so each of their words must parse as a float.
        float[] numbers = [.. words.Select(w => float.Parse(w, CultureInfo.InvariantCulture))];
        // One number fills both: "3" gives (3, 3).
        if (type == typeof(Vector2))
            return new Vector2(numbers[0], numbers[^1]);
        if (type == typeof(Vector3))
            return new Vector3(numbers[0], numbers[1], numbers[2]);
        if (type == typeof(Vector4))
            return new Vector4(numbers[0], numbers[1], numbers[2], numbers[3]);
        return Record(type, words, assets);
    }

    private static object Fit(EngineObject asset, Type type) =>
        asset switch
        {
            _ when type.IsInstanceOfType(asset) => asset,
            NodeTemplate template when type == typeof(GameObject) => template.Root,
            NodeTemplate template when template.Root.GetComponent(type) is { } component => component,
            Sprite { Texture: { } texture } when type == typeof(Texture) => texture,
            _ => throw new InvalidDataException($"that is a {asset.GetType().Name}, not a {type.Name}"),
        };

    /// <summary>Small records of numbers take them in the order of their fields.</summary>
    private static object Record(Type type, string[] words, AssetSource assets)
    {
        // Stays boxed as object, so that SetValue changes this very value when the type is a
        // struct.
        object made = Activator.CreateInstance(type)!;
        FieldInfo[] fields = type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);
        if (words.Length > fields.Length)
            throw new FormatException($"a {type.Name} has {fields.Length} values");
        // Fields beyond the last word keep their defaults.
        for (int i = 0; i < words.Length; i++)
            fields[i].SetValue(made, Convert(words[i], fields[i].FieldType, assets));
        return made;
    }

    /// <summary>The constant of an event's call.</summary>
    public static object Constant(string text)
    {
        text = text.Trim();
        if (text is "yes" or "true")
            return true;
        if (text is "no" or "false")
            return false;
        // Whole numbers first: "5" becomes an int, while "5.0" and "3000000000", too big for an
        // int, become floats. Quotes keep '5' a string.
        if (int.TryParse(text, CultureInfo.InvariantCulture, out int whole))
            return whole;
        if (float.TryParse(text, CultureInfo.InvariantCulture, out float number))
            return number;
        return text.Trim('"', '\'');
    }
}

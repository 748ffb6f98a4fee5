/*
 * Reports attributes that the compiler of screens doesn't know, at the place where they were
 * written, so that a misspelt name doesn't pass in silence.
 */
namespace Tavrin.Content.Screens;

internal sealed partial class NodeCompiler
{
    /// <summary>
    /// A new attribute must be entered here, or its use is reported. "times" and "if" are absent
    /// because the Expander takes them out; it passes Copies on, so that one is listed.
    /// </summary>
    private static readonly HashSet<string> s_known =
    [
        "id",
        "script",
        "facades",
        "name",
        "style",
        "left",
        "right",
        "top",
        "bottom",
        "width",
        "height",
        "maxheight",
        "maxwidth",
        "grow",
        "align",
        "pack",
        "gap",
        "padding",
        "columns",
        "cell",
        "scale",
        "color",
        "color2",
        "caps",
        "alpha",
        "shadow",
        "text",
        "sprite",
        "lines",
        "plain",
        "active",
        "sample",
        "state",
        "touch",
        "bleed",
        "clip",
        "way",
        "round",
        "cut",
        "line",
        "sweep",
        "turn",
        "to",
        "fill",
        "fit",
        "tile",
        "flip",
        "at",
        "min",
        "max",
        "whole",
        "kind",
        "layer",
        "click",
        "press",
        "release",
        "hold",
        "flick",
        "change",
        "submit",
        "escape",
        Expander.Copies,
    ];

    private void CheckAttributes(Element e)
    {
        // Pictures aren't checked.
        if (isPicture)
            return;
        // Names with "m_" in front pass unchecked, whatever follows. Case counts: "Width" is
        // unknown.
        foreach ((string name, Written written) in e.Attributes)
            if (!s_known.Contains(name) && !name.StartsWith("m_", StringComparison.Ordinal))
                build.Problem(written.File, written.Line, $"nobody knows the attribute '{name}'");
    }
}

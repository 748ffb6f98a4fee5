using System.Reflection;
using System.Reflection.Emit;

namespace Tavrin.Engine;

/// <summary>Reads compiled code: which methods an assembly calls or hands on, and what else a method names.</summary>
public static class UsedMethods
{
    private static readonly Dictionary<short, OpCode> s_codes = typeof(OpCodes)
        .GetFields(BindingFlags.Public | BindingFlags.Static)
        .Select(static field => (OpCode)field.GetValue(null)!)
        .ToDictionary(static code => code.Value);

    internal static HashSet<MethodBase> Of(Assembly assembly)
    {
        var used = new HashSet<MethodBase>();
        foreach (MethodBase method in MethodsOf(assembly))
        foreach ((OpCode code, int token) in Read(method))
            // Generic methods are of no interest: a key can't call them.
            if (
                code.OperandType == OperandType.InlineMethod
                && token >> 24 == 6
                && method.Module.ResolveMethod(token) is { } called
                && called != method
            )
                used.Add(called);
        return used;
    }

    /// <summary>All that has code, constructors too.</summary>
    public static IEnumerable<MethodBase> MethodsOf(Assembly assembly)
    {
        const BindingFlags All =
            BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;
        return assembly.GetTypes().SelectMany(static type => type.GetMethods(All).Concat<MethodBase>(type.GetConstructors(All)));
    }

    /// <summary>A method's instructions, with the token of the method or field that each names.</summary>
    public static IEnumerable<(OpCode Code, int Token)> Read(MethodBase method)
    {
        byte[] body = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        for (int at = 0; at < body.Length; )
        {
            OpCode code = s_codes[body[at] == 0xFE ? (short)(0xFE00 | body[++at]) : body[at]];
            at++;
            yield return (
                code,
                code.OperandType is OperandType.InlineMethod or OperandType.InlineField ? BitConverter.ToInt32(body, at) : 0
            );
            at += code.OperandType switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(body, at),
                _ => 4,
            };
        }
    }
}

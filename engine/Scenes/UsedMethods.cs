using System.Reflection;
using System.Reflection.Emit;

namespace Tavrin.Engine;

/// <summary>Which methods of an assembly its own code calls or hands on.</summary>
internal static class UsedMethods
{
    private static readonly Dictionary<short, OpCode> s_codes = typeof(OpCodes)
        .GetFields(BindingFlags.Public | BindingFlags.Static)
        .Select(static field => (OpCode)field.GetValue(null)!)
        .ToDictionary(static code => code.Value);

    public static HashSet<MethodBase> Of(Assembly assembly)
    {
        const BindingFlags All =
            BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;
        var used = new HashSet<MethodBase>();
        foreach (Type type in assembly.GetTypes())
        foreach (MethodBase method in type.GetMethods(All).Concat<MethodBase>(type.GetConstructors(All)))
            if (method.GetMethodBody()?.GetILAsByteArray() is { } body)
                Read(method, body, used);
        return used;
    }

    private static void Read(MethodBase method, byte[] body, HashSet<MethodBase> used)
    {
        for (int at = 0; at < body.Length; )
        {
            OpCode code = s_codes[body[at] == 0xFE ? (short)(0xFE00 | body[++at]) : body[at]];
            at++;
            // Generic methods are of no interest: a key can't call them.
            if (code.OperandType == OperandType.InlineMethod && BitConverter.ToInt32(body, at) is var token && token >> 24 == 6)
            {
                if (method.Module.ResolveMethod(token) is { } called && called != method)
                    used.Add(called);
            }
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

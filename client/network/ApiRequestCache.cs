using Tavrin.Protocol;

namespace Tavrin.Client.Network;

/// <summary>One record of each kind for who sends it again and again and sets its fields each time.</summary>
public static class ApiRequestCache
{
    private static class Cache<T>
        where T : ApiTavrinRequest, new()
    {
        public static readonly T Instance = new();
    }

    public static T Get<T>()
        where T : ApiTavrinRequest, new() => Cache<T>.Instance;
}

using Tavrin.Engine;

namespace Tavrin.Game.Driving;

/// <summary>Spoils a share of the server's answers, each in one of the ways in which a connection fails.</summary>
public sealed class Refusal(int percent, int seed)
{
    private readonly Random m_random = new(seed);

    public int Asked { get; private set; }
    public int Refused { get; private set; }

    public WebFault Choose(string address)
    {
        Asked++;
        if (m_random.Next(100) >= percent)
            return WebFault.None;
        Refused++;
        var fault = (WebFault)m_random.Next(1, (int)WebFault.Garbled + 1);
        Log.Info($"spoilt: {new Uri(address).AbsolutePath} {fault}");
        return fault;
    }
}

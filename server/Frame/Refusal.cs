namespace Tavrin.Server;

/// <summary>Ends a request with a game error. Everything that the request had changed is undone.</summary>
public sealed class Refusal(int code, string? text = null) : Exception(text ?? RefusalTexts.For(code))
{
    public int Code => code;
}

namespace Tavrin.Client.Race;

/// <summary>Something that was asked for: a template's copy, a data asset, a pooled object.</summary>
public interface IHandle
{
    /// <summary>Gives the request up and destroys what it made.</summary>
    void Abort();
    bool HasDone { get; }
    object? Result { get; }
}

namespace Tavrin.Server;

/// <summary>A document as it will stand in the database; without a body it will be gone.</summary>
internal sealed record Change(string Kind, long Owner, long Id, string? Key, byte[]? Body, Document Document);

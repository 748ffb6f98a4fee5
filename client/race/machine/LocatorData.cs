namespace Tavrin.Client.Race;

/// <summary>Where the model of a position hangs: the nodes of the model and of its twin on the other side.</summary>
public readonly record struct LocatorData(int id, string name1, string name2, bool isPair, bool isMirror);

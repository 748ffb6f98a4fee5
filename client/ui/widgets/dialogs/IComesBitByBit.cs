namespace Tavrin.Client.Ui;

/// <summary>Things in a window that come one after another.</summary>
public interface IComesBitByBit
{
    /// <summary>All that is left comes now.</summary>
    /// <returns>False when everything was there.</returns>
    bool BringRest();
}

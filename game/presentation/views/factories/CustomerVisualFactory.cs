using Nexo;

namespace Vrelworks.Orchado;

/// <param name="imageBW">The customer in greyscale.</param>
public sealed record CustomerVisualData(string name, Sprite image, Sprite imageBW);

/// <summary>Provides the sprites of customers.</summary>
public sealed class CustomerVisualFactory : VisualFactory<CustomerVisualFactory>
{
    /// <summary>
    /// The customers in the order of the data file. Saved orders refer to customers by index, so the order must not change.
    /// </summary>
    public CustomerVisualData[] customerVisuals { get; } = Array.ConvertAll(ConfigFactory.Read<string[]>("Data/customers"), LoadVisual);

    /// <summary>Returns the index of a random customer.</summary>
    public int GetRandomCustomer() => GameRandom.Range(0, customerVisuals.Length);

    /// <summary>Returns the customer at an index, or the first customer if the index is invalid.</summary>
    public CustomerVisualData GetCustomer(int index) => customerVisuals.ElementAtOrDefault(index) ?? customerVisuals[0];

    private static CustomerVisualData LoadVisual(string id)
    {
        var name = char.ToUpperInvariant(id[0]) + id[1..];
        return new CustomerVisualData(name, Ui.GetSprite($"customers/{id}"), Ui.GetSprite($"customers/{id}-grey"));
    }
}

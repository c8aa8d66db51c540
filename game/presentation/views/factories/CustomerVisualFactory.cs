using Nexo;

namespace Vrelworks.Orchado;

/// <param name="imageBW">The customer in grey.</param>
public sealed record CustomerVisualData(string name, Sprite image, Sprite imageBW);

/// <summary>What customers look like.</summary>
public sealed class CustomerVisualFactory : VisualFactory<CustomerVisualFactory>
{
    /// <summary>In the order of the file, as saved orders know their customers by their places.</summary>
    public CustomerVisualData[] customerVisuals { get; } =
        Array.ConvertAll(ConfigFactory.Read<string[]>("Data/customers"), static name => new CustomerVisualData(
            char.ToUpperInvariant(name[0]) + name[1..], Ui.GetSprite($"customers/{name}"), Ui.GetSprite($"customers/{name}-grey")));

    /// <summary>The index of one of the customers.</summary>
    public int GetRandomCustomer() => GameRandom.Range(0, customerVisuals.Length);

    /// <summary>A customer by index; the first one for an index that there is not.</summary>
    public CustomerVisualData GetCustomer(int index) => customerVisuals.ElementAtOrDefault(index) ?? customerVisuals[0];
}

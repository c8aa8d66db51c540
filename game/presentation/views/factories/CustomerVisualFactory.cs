using Nexo;

namespace Vrelworks.Orchado;

/// <param name="imageBW">The customer while the order cannot be filled.</param>
public sealed record CustomerVisualData(string name, Sprite image, Sprite imageBW);

/// <summary>What customers look like.</summary>
public sealed class CustomerVisualFactory : VisualFactory<CustomerVisualFactory>
{
    /// <summary>Saved orders know their customers by their places here, so new ones come last and none ever goes.</summary>
    private static readonly string[] Names =
    [
        "rosa", "bruno", "mia", "kofi", "yuki", "finn", "amara", "leo",
        "priya", "otto", "zoe", "farah", "hugo", "ingrid", "nils", "timo",
    ];

    public CustomerVisualData[] customerVisuals { get; } =
        Array.ConvertAll(Names, static name => new CustomerVisualData(
            char.ToUpperInvariant(name[0]) + name[1..], Ui.Picture($"customers/{name}"), Ui.Picture($"customers/{name}-grey")));

    /// <summary>The index of one of the customers.</summary>
    public int GetRandomCustomer() => Dice.Range(0, customerVisuals.Length);

    /// <summary>A customer by index; the first one for an index that there is not.</summary>
    public CustomerVisualData GetCustomer(int index) => customerVisuals.ElementAtOrDefault(index) ?? customerVisuals[0];
}

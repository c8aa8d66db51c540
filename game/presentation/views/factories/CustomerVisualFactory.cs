namespace Vrelworks.Orchado;

/// <summary>The pictures of customers.</summary>
public class CustomerVisualFactory
{
    public static CustomerVisualFactory Instance { get; } = new();

    /// <summary>The index of one of the customers.</summary>
    public int GetRandomCustomer() => 0;
}

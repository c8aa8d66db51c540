namespace Vrelworks.Orchado;

/// <summary>Collects what is wrong in the data.</summary>
internal sealed class FaultList
{
    public List<string> All { get; } = [];

    /// <param name="place">The file, and the id in it.</param>
    public DataEntry At(string place) => new(place, All);
}

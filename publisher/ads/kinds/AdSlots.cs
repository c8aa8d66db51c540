namespace Quenza.Ads;

/// <summary>The ads of one kind that the facade owns, by their slots.</summary>
/// <param name="create">Makes the ad of a slot and listens to it.</param>
internal sealed class AdSlots<TAd>(Func<string, TAd> create)
    where TAd : class, IDisposable
{
    private readonly Dictionary<string, TAd> _ads = new(StringComparer.Ordinal);

    public bool Has(string slot) => _ads.ContainsKey(slot);

    public TAd? Find(string slot) => _ads.GetValueOrDefault(slot);

    public void Create(string slot)
    {
        if (!Has(slot))
        {
            _ads.Add(slot, create(slot));
        }
    }

    /// <summary>The slot is free before its ad ends.</summary>
    public void Destroy(string slot)
    {
        if (_ads.Remove(slot, out var ad))
        {
            ad.Dispose();
        }
    }
}

namespace Outside.Shop;

/// <summary>
/// A marker interface for the configuration objects of a store. Programs set the values of these objects before they open the shop.
/// </summary>
public interface IStoreConfiguration;

/// <summary>
/// A marker interface for features that only some stores support. Callers request such a feature by the type of its interface.
/// </summary>
public interface IStoreExtension;

/// <summary>Registers a store for a <see cref="CustomShop"/>, together with the store's configuration and extension objects.</summary>
public abstract class StoreModule
{
    private readonly Dictionary<Type, object> _services = [];

    internal string Name { get; private set; } = "";

    internal ICustomStore? Store { get; private set; }

    /// <summary>
    /// Called before the shop is opened. Derived classes register their store, its configuration objects and its extensions here.
    /// </summary>
    public abstract void Configure();

    internal T GetService<T>() => _services.TryGetValue(typeof(T), out var found)
        ? (T)found
        : throw new ArgumentException($"The store '{Name}' has no {typeof(T).Name}.");

    protected void RegisterStore(string name, ICustomStore store)
    {
        Name = name;
        Store = store;
    }

    protected void BindConfiguration<T>(T configuration)
        where T : IStoreConfiguration => _services[typeof(T)] = configuration;

    protected void BindExtension<T>(T extension)
        where T : IStoreExtension => _services[typeof(T)] = extension;
}

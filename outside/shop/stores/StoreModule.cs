namespace Outside.Shop;

/// <summary>Marks interfaces that programs use to configure their store before the shop is opened.</summary>
public interface IStoreConfiguration;

/// <summary>Marks interfaces for features that only some app stores support. Callers request such an interface by its type.</summary>
public interface IStoreExtension;

/// <summary>Provides a store to the shop, together with its configuration and extension objects.</summary>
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

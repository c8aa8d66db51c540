namespace Outside.Shop;

/// <summary>What a program sets up in its store before the shop opens.</summary>
public interface IStoreConfiguration;

/// <summary>What a store can do besides selling.</summary>
public interface IStoreExtension;

/// <summary>Brings a store into the shop, with the objects by which a program speaks to it directly.</summary>
public abstract class StoreModule
{
    private readonly Dictionary<Type, object> _bound = [];

    internal string Name { get; private set; } = "";

    internal ICustomStore? Store { get; private set; }

    /// <summary>Registers the store and binds what belongs to it.</summary>
    public abstract void Configure();

    internal T Find<T>() => _bound.TryGetValue(typeof(T), out var found)
        ? (T)found
        : throw new ArgumentException($"The store '{Name}' has no {typeof(T).Name}.");

    protected void RegisterStore(string name, ICustomStore store) => (Name, Store) = (name, store);

    protected void BindConfiguration<T>(T configuration)
        where T : IStoreConfiguration => _bound[typeof(T)] = configuration;

    protected void BindExtension<T>(T extension)
        where T : IStoreExtension => _bound[typeof(T)] = extension;
}

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Something that a store does while nothing else can be done there.</summary>
public interface IStoreRequest
{
    void Destroy();

    void Execute();
}

/// <summary>A request that only marks what the store is at.</summary>
public abstract class StoreRequestMark : IStoreRequest
{
    public virtual void Destroy()
    {
    }

    public virtual void Execute()
    {
    }
}

public class Init : StoreRequestMark;

public class QueryInventory : StoreRequestMark;

public class Purchase : StoreRequestMark;

public class Consume : StoreRequestMark;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>A request to a store that can only process one at a time.</summary>
public interface IStoreRequest
{
    void Destroy();

    void Execute();
}

/// <summary>A request that does nothing itself and only shows what the store is doing.</summary>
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

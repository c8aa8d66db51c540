namespace Vrelworks.Framework.Services.IAP;

/// <summary>A request to a store that can only process one request at a time.</summary>
public interface IStoreRequest
{
    void Destroy();

    void Execute();
}

/// <summary>
/// A request that does nothing itself. While it is active, the store treats the corresponding operation, such as a purchase, as in
/// progress.
/// </summary>
public abstract class EmptyStoreRequest : IStoreRequest
{
    public virtual void Destroy()
    {
    }

    public virtual void Execute()
    {
    }
}

public class Init : EmptyStoreRequest;

public class QueryInventory : EmptyStoreRequest;

public class Purchase : EmptyStoreRequest;

public class Consume : EmptyStoreRequest;

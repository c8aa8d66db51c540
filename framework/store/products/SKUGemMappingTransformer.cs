using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Returns the contents of a product, for revenue events.</summary>
public interface ISKUGemMappingTransformer
{
    SKUGemMapping? Transform(StoreProduct product);
}

/// <summary>
/// Base class for a game's own transformer, which describes the contents of products in revenue events. If the transformer fails, the event
/// is sent without the contents.
/// </summary>
public abstract class SKUGemMappingTransformerAbstract : ISKUGemMappingTransformer
{
    protected SKUGemMappingTransformerAbstract() => logger = Logger.Factory.Create(GetType());

    protected Logger logger { get; }

    public SKUGemMapping? Transform(StoreProduct product)
    {
        try
        {
            return TransformInternal(product);
        }
        catch (Exception e)
        {
            logger.Error("An exception occurred during the transforming store product to SKU-Gem Mapping: " + e.Message, e);
            return null;
        }
    }

    protected static SKUGemMappingBuilder CreateBuilder() => new();

    protected abstract SKUGemMapping? TransformInternal(StoreProduct product);
}

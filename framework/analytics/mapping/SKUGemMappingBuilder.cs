/*
 * Collects a product's contents through chained calls and turns them into one SKUGemMapping. Each
 * Begin method stores a nested builder in the parent and returns it, the caller fills it, and End
 * leads back to the parent. Build validates first, then builds the nested parts and copies the
 * item lists into arrays, so items added later don't change a mapping that was already built.
 */
namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Builds the description of a product's contents.</summary>
public class SKUGemMappingBuilder : ItemBuilderAbstract<SKUGemMappingBuilder>
{
    private string? _productId;
    private int _amount;
    private Offer? _offerBuilder;
    private Event? _eventBuilder;
    private SeasonPass? _seasonPassBuilder;

    public SKUGemMappingBuilder SetProduct(string? productId, int amount)
    {
        _productId = productId;
        _amount = amount;
        return this;
    }

    /// <summary>Starts describing the offer to which the product belongs. Replaces any offer that was described before.</summary>
    public Offer BeginOffer()
    {
        _offerBuilder = new Offer(this);
        return _offerBuilder;
    }

    /// <summary>
    /// The section is registered here and not in End, so it counts even if End is never called. A
    /// second call discards the items of the first.
    /// </summary>
    public Event BeginEvent()
    {
        _eventBuilder = new Event(this);
        return _eventBuilder;
    }

    public SeasonPass BeginSeasonPass()
    {
        _seasonPassBuilder = new SeasonPass(this);
        return _seasonPassBuilder;
    }

    public override bool IsValid(out string? errorMessage)
    {
        if (string.IsNullOrEmpty(_productId))
        {
            errorMessage = "Product Id is mandatory";
            return false;
        }

        // Set before the offer check because the short-circuit skips that call when there is no
        // offer. Event and season pass are not consulted, as their own checks accept every state.
        errorMessage = null;
        return _offerBuilder == null || _offerBuilder.IsValid(out errorMessage);
    }

    /// <summary>Creates the description of the product's contents. Throws if a mandatory value is missing.</summary>
    public SKUGemMapping Build()
    {
        if (!IsValid(out var errorMessage))
        {
            throw new InvalidOperationException("Validation failed: " + errorMessage);
        }

        // A section that was never begun stays null and is then missing from the JSON.
        return new SKUGemMapping(_productId, _amount, Items, _offerBuilder?.Build(), _eventBuilder?.Build(), _seasonPassBuilder?.Build());
    }

    public class Offer(SKUGemMappingBuilder parent) : ItemBuilderAbstract<Offer>
    {
        private string? _currency;
        private string? _type;

        public Offer SetCurrency(string? currency)
        {
            _currency = currency;
            return this;
        }

        public Offer SetType(string? type)
        {
            _type = type;
            return this;
        }

        public SKUGemMappingBuilder End() => parent;

        public override bool IsValid(out string? errorMessage)
        {
            errorMessage = string.IsNullOrEmpty(_type) ? "Type is mandatory." : null;
            return errorMessage == null;
        }

        /// <summary>
        /// Unlike an event or season pass, an offer without items is still built, with null as its
        /// items.
        /// </summary>
        internal SKUGemMappingOffer Build() => new(_currency, _type, Items);
    }

    public class Event(SKUGemMappingBuilder parent) : ItemBuilderAbstract<Event>
    {
        public SKUGemMappingBuilder End() => parent;

        public override bool IsValid(out string? errorMessage)
        {
            errorMessage = null;
            return true;
        }

        /// <summary>
        /// Returns null if no items were added, so BeginEvent().End() alone gives a mapping without
        /// an event. Items makes a new array on each read, hence the single read into a local.
        /// </summary>
        internal SKUGemMappingEvent? Build() => Items is { } items ? new SKUGemMappingEvent(items) : null;
    }

    public class SeasonPass(SKUGemMappingBuilder parent) : ItemBuilderAbstract<SeasonPass>
    {
        public SKUGemMappingBuilder End() => parent;

        public override bool IsValid(out string? errorMessage)
        {
            errorMessage = null;
            return true;
        }

        internal SKUGemMappingSeasonPass? Build() => Items is { } items ? new SKUGemMappingSeasonPass(items) : null;
    }
}

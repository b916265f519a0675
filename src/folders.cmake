# Every folder of src is one library, with the folders whose headers it includes. Folders of one storey may need each
# other. The app needs them all.
folder(engine)
folder(foundation NEEDS engine localisation)
folder(localisation NEEDS engine foundation)
folder(protocol NEEDS engine foundation challenges chests session)
folder(challenges NEEDS engine foundation protocol)
folder(chests NEEDS engine foundation protocol)
folder(session NEEDS engine foundation protocol rules)
folder(rules NEEDS engine foundation protocol session)
folder(config NEEDS engine foundation rules)
folder(actions NEEDS engine foundation startup)
folder(startup NEEDS engine foundation localisation actions config lobby)
folder(lobby NEEDS engine foundation localisation actions startup)
